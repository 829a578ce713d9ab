/*
 * Gives the focus back to where it was once a cluster's details panel is hidden. The saving
 * function has to run before the panel takes the focus, or it would store an element of the panel.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { onHideKubeDetailsPanelInjectionToken } from "#resources/details/contracts.ts";

const ofCluster = getKeyedSingletonLifecycle<string>();

/** The element that had the focus in a cluster's lists before details took it. */
export const previouslyFocusedInjectable = getInjectable({
  id: "prev-focused-element-state",
  lifecycle: ofCluster,
  instantiate: (_di, _clusterId: string): { current: Element | null } => ({ current: null }),
});

export const saveActiveElementInjectable = getInjectable({
  id: "save-active-element",
  lifecycle: ofCluster,
  instantiate: (di, clusterId: string) => () => {
    const { activeElement } = document;

    // The body is active when nothing has the focus. Skipping it keeps an element saved earlier.
    if (activeElement && activeElement !== document.body) {
      di.inject(previouslyFocusedInjectable, clusterId).current = activeElement;
    }
  },
});

export const onDetailsCloseInjectable = getInjectable({
  id: "on-details-close",
  injectionToken: onHideKubeDetailsPanelInjectionToken,
  instantiate:
    (di) =>
    ({ clusterId }) => {
      const previous = di.inject(previouslyFocusedInjectable, clusterId);

      // The element may have left the document in the meantime, and could then take no focus.
      if (previous.current instanceof HTMLElement && previous.current.isConnected) {
        previous.current.focus();
      }

      previous.current = null;
    },
});
