import { uniq } from "es-toolkit";
import {
  closeTabsOfClusterInjectionToken,
  getUnsavedTextsOfClusterInjectionToken,
  mayCloseTabsOfClusterInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { findSessionTexts } from "#core/utilities/page/session-texts.ts";
import {
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import {
  destroyDockInjectionToken,
  getUnsavedTabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  closeTabsInjectionToken,
  clusterIdOfTabInjectionToken,
  tabsInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { tabWindowsOfClusterInjectionToken } from "#workspace/tabs-in-windows/contracts.ts";

export const closeTabsOfClusterInjectable = provide(
  closeTabsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const tabs = await di.inject(tabsInjectionToken);
    const askers = di.injectMany(clusterIdOfTabInjectionToken);
    const windows = await di.inject(tabWindowsOfClusterInjectionToken)(clusterId);

    await Promise.all([
      ...windows.map(({ close }) => close()),
      di.inject(closeTabsInjectionToken)(
        tabs
          .get()
          .filter((tab) => askers.some((getClusterId) => getClusterId(tab) === clusterId))
          .map(({ id }) => id),
      ),
    ]);
    await di.inject(destroyDockInjectionToken, clusterId)();
  },
);

/** What this window alone has of the user's texts about a cluster. */
export const getOwnUnsavedTextsInjectable = make(
  "get-own-unsaved-texts-of-cluster",
  (di) =>
    async (clusterId: string): Promise<readonly string[]> => {
      const names = await Promise.all(
        di
          .injectMany(unsavedTextsInjectionToken)
          .map(({ beginningOfKeys, getNames }) =>
            getNames(findSessionTexts(beginningOfKeys).filter((key) => key.includes(clusterId))),
          ),
      );

      return names.flat();
    },
);

const unsavedTextsOfClusterChannel = getRequestChannel<string, readonly string[]>(
  "unsaved-texts-of-cluster",
);

export const unsavedTextsOfClusterListener = getWindowRequestListenerInjectableBunch({
  id: "unsaved-texts-of-cluster",
  channel: unsavedTextsOfClusterChannel,
  handler: {
    consumptions: [],
    instantiate: (di) => () => (clusterId) => di.inject(getOwnUnsavedTextsInjectable)()(clusterId),
  },
});

export const getUnsavedTextsOfClusterInjectable = provide(
  getUnsavedTextsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const request = di.inject(requestFromWindowInjectionToken);
    const windows = await di.inject(tabWindowsOfClusterInjectionToken)(clusterId);
    const names = await Promise.all([
      di.inject(getUnsavedTabsInjectionToken, clusterId)(),
      di.inject(getOwnUnsavedTextsInjectable)(clusterId),
      ...windows.map(({ window }) => request(window, unsavedTextsOfClusterChannel, clusterId)),
    ]);

    return uniq(names.flat());
  },
);

export const mayCloseTabsOfClusterInjectable = provide(
  mayCloseTabsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const names = await di.inject(getUnsavedTextsOfClusterInjectionToken)(clusterId);

    return (
      names.length === 0 ||
      di.inject(confirmInjectionToken)({
        message: `What you have typed in "${names.join('", "')}" isn't saved.`,
        labelOk: "Close without saving",
        // One more key must not lose it.
        okButtonProps: { autoFocus: false },
        cancelButtonProps: { autoFocus: true },
      })
    );
  },
);
