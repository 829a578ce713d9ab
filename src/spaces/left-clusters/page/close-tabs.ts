import { difference } from "es-toolkit";
import { reaction, runInAction, when } from "mobx";
import { textsLostBySigningOutInjectionToken } from "#account/contracts.ts";
import {
  closeTabsOfClusterInjectionToken,
  getUnsavedTextsOfClusterInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken } from "#resources/tabs/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  isApplicationWindow,
  requestFromWindowInjectionToken,
  thisWindowIdInjectionToken,
  windowIsOpenInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { closeDialogsOfCluster } from "#ui/components/modals/dialogs-of-clusters.ts";
import { knownSharedClustersInjectable } from "../contracts.ts";

export const closeTabsOfLeftClustersInjectable = make(
  "close-tabs-of-left-clusters",
  (di) => async () => {
    const known = await di.inject(knownSharedClustersInjectable).promise();
    const hasLoaded = di.inject(kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken);
    // Until then, nobody knows which tabs are about them.
    await when(() => hasLoaded.get());

    const close = di.inject(withOrphanPromiseForInjectionToken)("close-tabs-of-left-clusters")(
      async (clusterId: string) => {
        if (isApplicationWindow(di.inject(thisWindowIdInjectionToken))) {
          await di.inject(closeTabsOfClusterInjectionToken)(clusterId);
          runInAction(() => known.delete(clusterId));
        } else if (!(await di.inject(windowIsOpenInjectionToken)(applicationWindowId))) {
          // The application window closes its own tabs as soon as it opens.
          await di.inject(closeTabsOfClusterInjectionToken)(clusterId);
        }
      },
    );

    return reaction(
      () => [...known].flatMap(([clusterId, { hasLeft }]) => (hasLeft ? [clusterId] : [])),
      (left, before = []) => {
        for (const clusterId of difference(left, before)) {
          closeDialogsOfCluster(clusterId);
          close(clusterId);
        }
      },
      { fireImmediately: true },
    );
  },
);

export const closingTabsOfLeftClusters = getInstantInjectableBunch({
  id: "closing-tabs-of-left-clusters",
  run: {
    consumptions: [],
    instantiate: (di) => () => di.inject(closeTabsOfLeftClustersInjectable)(),
  },
});

export const getTextsOfSharedClustersInjectable = make(
  "get-unsaved-texts-of-shared-clusters",
  (di) => async (): Promise<readonly string[]> => {
    const known = await di.inject(knownSharedClustersInjectable).promise();
    const getUnsavedTexts = di.inject(getUnsavedTextsOfClusterInjectionToken);

    return (await Promise.all([...known.keys()].map(getUnsavedTexts))).flat();
  },
);

const textsOfSharedClustersChannel = getRequestChannel<void, readonly string[]>(
  "unsaved-texts-of-shared-clusters",
);

export const textsOfSharedClustersListener = getWindowRequestListenerInjectableBunch({
  id: "unsaved-texts-of-shared-clusters",
  channel: textsOfSharedClustersChannel,
  windows: ["application"],
  handler: {
    consumptions: [],
    instantiate: (di) => () => di.inject(getTextsOfSharedClustersInjectable)(),
  },
});

/** The user may sign out in any window. Other windows can stay open without the application window. */
export const textsLostBySigningOutInjectable = getInjectable({
  id: "unsaved-texts-of-shared-clusters",
  injectionToken: textsLostBySigningOutInjectionToken,
  instantiate: (di) => async () =>
    (await di.inject(windowIsOpenInjectionToken)(applicationWindowId))
      ? di.inject(requestFromWindowInjectionToken)(
          applicationWindowId,
          textsOfSharedClustersChannel,
        )
      : di.inject(getTextsOfSharedClustersInjectable)(),
});
