/*
 * Records each showing and hiding of a details panel as a history entry that can bring that state
 * back. Both injectables pass their event to a shared helper, which describes the entry and finds
 * the tab, and supply only the step to take in that tab.
 */
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  hideKubeObjectDetailsPanelInjectionToken,
  type KubeDetailsPanelEvent,
  onHideKubeDetailsPanelInjectionToken,
  onShowKubeDetailsPanelInjectionToken,
  showKubeObjectDetailsPanelInjectionToken,
} from "#resources/details/contracts.ts";
import {
  isReachableInHistoryInjectionToken,
  tabForHistoryInjectionToken,
} from "#resources/tabs/contracts.ts";
import { addToHistoryInjectionToken } from "#workspace/navigation/history/contracts.ts";

const addToHistory = (
  di: Di,
  verb: string,
  { clusterId, selfLink, resource, tabId }: KubeDetailsPanelEvent,
  restoreIn: (tabId: string) => Promise<void>,
) => {
  const tab = { clusterId, resource, tabId };

  di.inject(addToHistoryInjectionToken)({
    description: `${verb} "${resource}/${selfLink}" details`,
    isEnabled: di.inject(isReachableInHistoryInjectionToken, tab),
    // The tab is looked up when the entry is used, not when it is recorded. If tab "a" is gone and
    // its page now stands in "b", restoreIn gets "b".
    callback: async () => restoreIn(await di.inject(tabForHistoryInjectionToken)(tab)),
  });
};

export const addOpenDetailsHistoryInjectable = getInjectable({
  id: "add-open-details-history",
  injectionToken: onShowKubeDetailsPanelInjectionToken,
  instantiate: (di) => (event) =>
    addToHistory(di, "Show", event, async (tabId) => {
      const { clusterId, selfLink } = event;
      await (await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId))({
        clusterId,
        selfLink,
      });
    }),
});

export const addCloseDetailsHistoryInjectable = getInjectable({
  id: "add-close-details-history",
  injectionToken: onHideKubeDetailsPanelInjectionToken,
  instantiate: (di) => (event) =>
    addToHistory(di, "Hide", event, async (tabId) => {
      // Needs only the tab, as hiding does not depend on which object was shown.
      await (await di.inject(hideKubeObjectDetailsPanelInjectionToken, tabId))();
    }),
});
