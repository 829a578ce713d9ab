/*
 * Opens a page of a cluster in a tab, or selects the visible tab that has it. Both injectables
 * share one routine and differ in the token that makes a new tab; the lasting variant also takes
 * the ephemeral mark off the tab it ends up with. The page is kept in the tab data store, under
 * the id of the tab.
 */
import { runInAction } from "mobx";
import type { Di } from "#core/container/di.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import {
  createEphemeralTabInjectionToken,
  createTabInjectionToken,
  findVisibleTabIdInjectionToken,
  selectTabByIdInjectionToken,
  setTabAsNotEphemeralInjectionToken,
} from "#workspace/main-view/contracts.ts";
import {
  type KubernetesResourceTabData,
  kubernetesResourceKindTabType,
  showEphemeralTabInjectionToken,
  showTabInjectionToken,
} from "../contracts.ts";
import { tabDataStoreInjectable } from "./tab-data.ts";

/** A page that is open already is only brought to the front. */
const getShowTab = async (di: Di, createToken: typeof createTabInjectionToken) => {
  // The store has to be loaded before the search, or a tab restored from the last session would
  // not be recognised and its page would open twice.
  const dataByTab = await di.inject(tabDataStoreInjectable).promise();
  const findTabId = await di.inject(findVisibleTabIdInjectionToken, kubernetesResourceKindTabType);
  const selectTab = await di.inject(selectTabByIdInjectionToken);
  const createTab = await di.inject(createToken, kubernetesResourceKindTabType);

  return async ({ clusterId, resource }: KubernetesResourceTabData) => {
    const openTabId = findTabId((tabId) => {
      const data = dataByTab.get(tabId);

      return data?.clusterId === clusterId && data.resource === resource;
    });

    if (openTabId === undefined) {
      // The id of the new tab is known inside the callback, so its page is stored from there.
      return createTab((tabId) => runInAction(() => dataByTab.set(tabId, { clusterId, resource })));
    }

    await selectTab(openTabId);

    return openTabId;
  };
};

export const showEphemeralTabInjectable = provide(showEphemeralTabInjectionToken, (di) =>
  getShowTab(di, createEphemeralTabInjectionToken),
);

export const showTabInjectable = getInjectable({
  id: "show-kubernetes-resource-tab",
  injectionToken: showTabInjectionToken,
  instantiate: async (di) => {
    const showTab = await getShowTab(di, createTabInjectionToken);

    return async (page: KubernetesResourceTabData) => {
      const tabId = await showTab(page);
      // The page may have been found in a tab that was opened as ephemeral. Showing it by this
      // function makes that tab stay.
      di.inject(setTabAsNotEphemeralInjectionToken)(tabId);

      return tabId;
    };
  },
});
