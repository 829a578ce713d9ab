/*
 * Answers which cluster page the selected tab shows and which cluster entity belongs to it, and
 * closes the tabs of a cluster. The first two are computeds over the tab data, so they follow both
 * the selection and changes of a tab's page. The entity is derived from the selected page by its
 * cluster id, while closing reads the data store directly.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import {
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import {
  closeTabsForKindInjectionToken,
  selectedTabIdForSiblingsReactiveInjectionToken,
} from "#workspace/main-view/contracts.ts";
import {
  activeClusterEntityForSelectedTabInjectionToken,
  closeAllTabsForClusterInjectionToken,
  kubernetesResourceKindTabDataReactiveInjectionToken,
  kubernetesResourceKindTabType,
  selectedClusterTabInjectionToken,
} from "../contracts.ts";
import { tabDataStoreInjectable } from "./tab-data.ts";

export const selectedClusterTabInjectable = provide(
  selectedClusterTabInjectionToken,
  async (di) => {
    const selectedTabId = di.inject(selectedTabIdForSiblingsReactiveInjectionToken);

    return computed(() => {
      const tabId = selectedTabId.get();
      // False without a selected tab, and undefined if that tab has no page data, such as a tab of
      // another kind. Both end as undefined below.
      const page =
        tabId !== undefined &&
        di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();

      return page ? { ...page, tabId } : undefined;
    });
  },
);

export const activeClusterEntityForSelectedTabInjectable = provide(
  activeClusterEntityForSelectedTabInjectionToken,
  (di) => {
    const selectedTab = asReactive(di.inject(selectedClusterTabInjectionToken));
    const clusters = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

    return computed(() => {
      // The outer get gives nothing until the promise of the selected tab has resolved; the inner
      // one reads its present page.
      const clusterId = selectedTab.get()?.get()?.clusterId;

      return clusters
        .get()
        .filter(isKubernetesClusterContext)
        .find(({ metadata }) => metadata.id === clusterId);
    });
  },
);

export const closeAllTabsForClusterInjectable = provide(
  closeAllTabsForClusterInjectionToken,
  async (di) => {
    const dataByTab = await di.inject(tabDataStoreInjectable).promise();
    const closeTabs = await di.inject(
      closeTabsForKindInjectionToken,
      kubernetesResourceKindTabType,
    );

    // The data is looked up at the time of the call, so tabs opened since then count too. A tab
    // without data matches no cluster id and stays open.
    return (clusterId: string) =>
      closeTabs((tabId) => dataByTab.get(tabId)?.clusterId === clusterId);
  },
);
