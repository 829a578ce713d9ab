/*
 * Connects the details panel of a Helm release with the tab it belongs to. What is shown is not
 * stored here but in the shared map of details panels, keyed by tab id: show and hide write to it,
 * and the computed state reads it back. Showing a release from elsewhere goes through the same
 * steps, after a releases tab has been opened for its cluster.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  detailsPanelsInjectionToken,
  getDetailsPanelKind,
} from "#resources/details/panels/contracts.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import {
  helmReleaseDetailsStateInjectionToken,
  hideHelmReleaseDetailsPanelInjectionToken,
  type SelectedHelmRelease,
  showHelmReleaseDetailsPanelInjectionToken,
  showHelmReleaseInjectionToken,
  showHelmReleasesTabInjectionToken,
} from "../contracts.ts";

/**
 * Serves both to write an entry and to recognise it again, so the two places must use this same
 * constant.
 */
export const helmReleasePanelKind = getDetailsPanelKind<SelectedHelmRelease>()("helm-release");

const ofTab = getKeyedSingletonLifecycle<string>();

export const selectedHelmReleaseStateInjectable = getInjectable({
  id: "selected-helm-release-state",
  injectionToken: helmReleaseDetailsStateInjectionToken,
  lifecycle: ofTab,
  instantiate: (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    return computed(() => {
      const panel = panels.get(tabId);

      // The map also holds panels of other kinds, which count here as no release shown. The check
      // of the kind is what justifies the cast of the params.
      return panel?.kind === helmReleasePanelKind
        ? (panel.params as SelectedHelmRelease)
        : undefined;
    });
  },
});

export const showHelmReleaseDetailsPanelInjectable = getInjectable({
  id: "show-helm-release-details-panel",
  injectionToken: showHelmReleaseDetailsPanelInjectionToken,
  lifecycle: ofTab,
  // Picks the three identifying fields, so a caller may pass a whole release record without its
  // status or revision being stored and growing stale.
  instantiate:
    (di, tabId: string) =>
    ({ clusterId, name, namespace }) =>
      di.inject(detailsPanelsInjectionToken).set(tabId, {
        kind: helmReleasePanelKind,
        scopeIds: [],
        params: { clusterId, name, namespace },
      }),
});

export const hideHelmReleaseDetailsPanelInjectable = getInjectable({
  id: "hide-helm-release-details-panel",
  injectionToken: hideHelmReleaseDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: (di, tabId: string) => () =>
    di.inject(detailsPanelsInjectionToken).set(tabId, undefined),
});

export const showHelmReleasesTabInjectable = getInjectable({
  id: "show-helm-releases-tab",
  injectionToken: showHelmReleasesTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The opened tab's id is passed on, since the panel can only be addressed by it.
  instantiate: (di, clusterId: string) => async () =>
    (await di.inject(showEphemeralTabInjectionToken))({ clusterId, resource: "/helm/releases" }),
});

export const showHelmReleaseInjectable = provide(
  showHelmReleaseInjectionToken,
  (di) => async (release) => {
    // The order matters: the panel is keyed by the tab id, which is known only once the tab is
    // there.
    const tabId = await di.inject(showHelmReleasesTabInjectionToken, release.clusterId)();
    await di.inject(showHelmReleaseDetailsPanelInjectionToken, tabId)(release);
  },
);
