/*
 * Decides whether a step in the history can still be gone to, and goes there. A step counts as
 * reachable while its tab is visible or its resource is in the navigator. Going there selects the
 * old tab if it is visible, and otherwise shows the page in an ephemeral tab.
 */
import { computed } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycleForObject,
  provide,
} from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  selectTabByIdInjectionToken,
  visibleTabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import {
  isKubernetesResourceInDrilledInEntityInjectionToken,
  isReachableInHistoryInjectionToken,
  showEphemeralTabInjectionToken,
  type TabInHistory,
  tabForHistoryInjectionToken,
} from "../contracts.ts";

/**
 * Keyed by the three values and not by the object, so equal steps share one computed.
 */
export const isReachableInHistoryInjectable = getInjectable({
  id: "is-reachable-in-history",
  injectionToken: isReachableInHistoryInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<TabInHistory>()(
    "clusterId",
    "resource",
    "tabId",
  )(),
  instantiate: (di, { tabId, clusterId, resource }: TabInHistory) => {
    const visibleTabs = asReactive(di.inject(visibleTabsInjectionToken));
    const isInNavigator = di.inject(isKubernetesResourceInDrilledInEntityInjectionToken, {
      clusterId,
      resource,
    });

    // Until the visible tabs have resolved, the first part is undefined and the navigator alone
    // decides.
    return computed(
      () =>
        visibleTabs
          .get()
          ?.get()
          .some(({ id }) => id === tabId) || isInNavigator.get(),
    );
  },
});

export const tabForHistoryInjectable = provide(
  tabForHistoryInjectionToken,
  (di) =>
    async ({ tabId, clusterId, resource }) => {
      const visibleTabs = await di.inject(visibleTabsInjectionToken);

      if (visibleTabs.get().some(({ id }) => id === tabId)) {
        await (await di.inject(selectTabByIdInjectionToken))(tabId);

        return tabId;
      }

      // The id that is returned can differ from the one in the history, so callers have to go on
      // with the result.
      return (await di.inject(showEphemeralTabInjectionToken))({ clusterId, resource });
    },
);
