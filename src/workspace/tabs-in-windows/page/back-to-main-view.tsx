/*
 * Moves a tab from its own window back into the main view, together with what is typed in it. The
 * button in the window's header bar starts it: the window sends the tab and its texts to the
 * application window, whose listener stores the texts and presents the tab. Only when that has
 * succeeded does the window drop its record of the tab and close.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { getSubWindowHeaderBarItemInjectableBunch } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
  subWindowRefInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import {
  mainViewTabHostKind,
  selectedTabIdReactiveInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { presentTabInjectionToken, type TabToLookUp } from "#workspace/tabs/contracts.ts";
import { tabWindowKind } from "../contracts.ts";
import { shownTabInjectable } from "./show-tab.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";
import { tabWindow } from "./tab-window.tsx";
import { keepTypedTexts, type TypedTexts, takeTypedTextsInjectable } from "./typed-texts.ts";

/**
 * The texts travel with the tab, as the application window has to have them before it shows the
 * tab.
 */
const takeTabBackChannel = getRequestChannel<{
  readonly tab: TabToLookUp;
  readonly texts: TypedTexts;
}>("take-tab-back");

export const takeTabBackListener = getWindowRequestListenerInjectableBunch({
  id: "take-tab-back",
  channel: takeTabBackChannel,
  windows: ["application"],
  handler: {
    consumptions: [presentTabInjectionToken],
    instantiate:
      (di) =>
      () =>
      ({ tab, texts }) => {
        // The texts have to be stored before the tab is presented, or it could render without
        // them.
        keepTypedTexts(texts);

        return di.inject(presentTabInjectionToken.for(mainViewTabHostKind))()(tab);
      },
  },
});

/**
 * Without a tab on record for this window, nothing happens and the window stays open.
 */
export const moveTabBackInjectable = make("move-tab-back-to-main-view", (di) => async () => {
  const { id } = di.inject(subWindowRefInjectionToken);
  const windows = await di.inject(tabWindowsInjectable).promise();
  const tab = windows.get(id)?.shownTab;

  if (tab) {
    await di.inject(showApplicationWindowInjectionToken)();
    const tabId = di.inject(selectedTabIdReactiveInjectionToken).get() ?? "";
    // Taken only after the application window is shown: if showing it fails, the texts haven't
    // been touched.
    const texts = di.inject(takeTypedTextsInjectable)(tabId, { ofAllTabs: true });

    try {
      await di.inject(requestFromWindowInjectionToken)(applicationWindowId, takeTabBackChannel, {
        tab,
        texts,
      });
    } catch (error) {
      // The tab stays here when the request fails, so its texts are put back. The error goes on to
      // the caller, and the steps that close the window are skipped.
      keepTypedTexts(texts);

      throw error;
    }

    // Otherwise the tab would be closed with the window.
    runInAction(() => windows.delete(id));
    await di.inject(tabWindow.closeSubWindow)(id);
  }
});

const MoveToInboxIcon = getMaterialIcon("move_to_inbox");

/**
 * The button is disabled for as long as the window has no shown tab, since there would be nothing
 * to move.
 */
export const moveTabBackButton = getSubWindowHeaderBarItemInjectableBunch({
  id: "move-tab-back-to-main-view-button",
  kind: tabWindowKind,
  side: "right",
  orderNumber: 10,
  Component: observer(() => (
    <IconButton
      Icon={MoveToInboxIcon}
      label="Move back to the main window"
      $enabled={useInject(shownTabInjectable).shownTab.get() !== undefined}
      $onClick={useInject(moveTabBackInjectable)}
    />
  )),
});
