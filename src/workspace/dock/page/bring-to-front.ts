/*
 * Brings a cluster's dock into view in three steps, each tried when the one before didn't apply:
 * the cluster is in front already, a visible tab of it can be selected, or a page of it has to be
 * shown.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  activeTabClusterIdInjectionToken,
  clusterIdOfTabInjectionToken,
  selectTabByIdInjectionToken,
  visibleTabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { bringDockToFrontInjectionToken, showPageOfClusterInjectionToken } from "../contracts.ts";
import { dockInjectable } from "./docks.ts";

/** The application window shows the dock of the cluster whose tab is in front. */
export const bringDockToFrontInjectable = getInjectable({
  id: "bring-dock-to-front",
  injectionToken: bringDockToFrontInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => async (clusterId) => {
    // Comes before the first await and before the early return, so the dock takes the focus even
    // if its cluster is in front already.
    di.inject(dockInjectable, clusterId).setTakesFocus(true);

    if ((await di.inject(activeTabClusterIdInjectionToken)()) === clusterId) {
      return;
    }

    const tabs = await di.inject(visibleTabsInjectionToken);
    const askers = di.injectMany(clusterIdOfTabInjectionToken);
    // Of several tabs about the cluster, the last one wins.
    const tab = tabs
      .get()
      .findLast((open) => askers.some((getClusterId) => getClusterId(open) === clusterId));

    if (tab) {
      const select = await di.inject(selectTabByIdInjectionToken);
      await select(tab.id);

      return;
    }

    for (const showPage of di.injectMany(showPageOfClusterInjectionToken)) {
      await showPage(clusterId);
    }
  },
});
