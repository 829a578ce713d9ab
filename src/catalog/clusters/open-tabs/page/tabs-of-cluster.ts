/*
 * Closes what is open of a cluster in all windows and finds out beforehand which typed texts that
 * would lose. Names come from the cluster's dock, from this window's session texts and, over a
 * request channel, from the other windows that show the cluster. Asking and closing are separate:
 * closing never asks, so a caller that wants to spare the texts has to ask for permission first.
 */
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
import { clusterIdOfAddressedTabInjectionToken } from "#workspace/main-view/contracts.ts";
import type { TabToLookUp } from "#workspace/tabs/contracts.ts";
import {
  closeTabsEverywhereInjectionToken,
  findTabWindowsInjectionToken,
} from "#workspace/tabs-in-windows/contracts.ts";

/**
 * Takes the cluster first and the tab second, so that the inner function can serve as a filter,
 * both for closing tabs and for finding windows.
 */
export const isAboutClusterInjectable = make("is-tab-about-cluster", (di) => {
  const getClusterId = di.inject(clusterIdOfAddressedTabInjectionToken);

  return (clusterId: string) => (tab: TabToLookUp) => getClusterId(tab) === clusterId;
});

export const closeTabsOfClusterInjectable = provide(
  closeTabsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    // The dock goes only after the tabs have closed, and stays if closing them fails.
    await di.inject(closeTabsEverywhereInjectionToken)(
      di.inject(isAboutClusterInjectable)(clusterId),
    );
    await di.inject(destroyDockInjectionToken, clusterId)();
  },
);

/** What this window alone has of the user's texts about a cluster. */
export const getOwnUnsavedTextsInjectable = make(
  "get-own-unsaved-texts-of-cluster",
  (di) =>
    async (clusterId: string): Promise<readonly string[]> => {
      // Each kind of text has its own beginning of keys, and only keys that contain the cluster's
      // id count. For "prod", a key "draft-prod-1" is kept and "draft-test-1" is dropped.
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

/**
 * Carries a cluster's id to a window and the names back. Both the listener and the request use
 * this one constant.
 */
const unsavedTextsOfClusterChannel = getRequestChannel<string, readonly string[]>(
  "unsaved-texts-of-cluster",
);

export const unsavedTextsOfClusterListener = getWindowRequestListenerInjectableBunch({
  id: "unsaved-texts-of-cluster",
  channel: unsavedTextsOfClusterChannel,
  handler: {
    consumptions: [],
    // Answers with this window's own texts only. Answering with the collected ones would make
    // windows ask each other in circles.
    instantiate: (di) => () => (clusterId) => di.inject(getOwnUnsavedTextsInjectable)()(clusterId),
  },
});

export const getUnsavedTextsOfClusterInjectable = provide(
  getUnsavedTextsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const request = di.inject(requestFromWindowInjectionToken);
    // Only windows with a tab of this cluster are asked.
    const windows = await di.inject(findTabWindowsInjectionToken)(
      di.inject(isAboutClusterInjectable)(clusterId),
    );
    // All sources are read at once, and if one fails, the whole lookup fails instead of giving an
    // incomplete list.
    const names = await Promise.all([
      di.inject(getUnsavedTabsInjectionToken, clusterId)(),
      di.inject(getOwnUnsavedTextsInjectable)(clusterId),
      ...windows.map((window) => request(window, unsavedTextsOfClusterChannel, clusterId)),
    ]);

    // A name found in several places is listed once: ["a"], ["a", "b"] and [] give "a", "b".
    return uniq(names.flat());
  },
);

export const mayCloseTabsOfClusterInjectable = provide(
  mayCloseTabsOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const names = await di.inject(getUnsavedTextsOfClusterInjectionToken)(clusterId);

    // With no names the answer is true and no dialog opens. The names "a" and "b" appear in the
    // message as "a", "b", since the separator brings the inner quotes.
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
