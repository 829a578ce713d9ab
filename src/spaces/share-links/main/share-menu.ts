/*
 * Shows a menu from which a link can be copied. A link that arrives over a channel is first turned
 * into an address of the launcher, if the platform has a frontend, and then a menu pops up over
 * the current window. Choosing the item sends the text on over a second channel instead of writing
 * to the clipboard here.
 */
import { getPlatformConfigForEnvironmentInjectionToken } from "#account/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { popUpMenu } from "#desktop/main/menus/pop-up-menu.ts";
import {
  getOstrelLauncherUrlAt,
  getOstrelLauncherUrlInjectionToken,
  openShareMenuChannel,
} from "../contracts.ts";
import { copyLinkChannel } from "../copied-links.ts";

export const getOstrelLauncherUrlInjectable = provide(getOstrelLauncherUrlInjectionToken, (di) => {
  // Asks for the configuration of production by name, whatever environment this build has.
  const { frontendURL } = di.inject(getPlatformConfigForEnvironmentInjectionToken)("production");

  return (link) => (frontendURL ? getOstrelLauncherUrlAt(frontendURL, link) : link);
});

export const createShareMenuInjectable = getInjectable({
  id: "create-share-menu",
  causesSideEffects: true,
  instantiate: (di) => {
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);

    // Takes a list, whose links are copied as one text with a line for each.
    return ({ urls }: { readonly urls: readonly string[] }) => ({
      popup: async (): Promise<void> => {
        // Looks for the window only when the menu is to open. If there is none, nothing is shown
        // and the promise still resolves.
        const window = di.inject(desktopInjectionToken).windows.current();

        await (window &&
          popUpMenu(window, [
            { label: "Copy link", click: () => sendMessage(copyLinkChannel, urls.join("\n")) },
          ]));
      },
    });
  },
});

export const openShareMenuHandlerInjectable = make(
  "open-share-menu-handler",
  (di) => (link: string) =>
    di
      .inject(createShareMenuInjectable)({
        urls: [di.inject(getOstrelLauncherUrlInjectionToken)(link)],
      })
      .popup(),
);

export const openShareMenuListenerInjectable = getMessageChannelListenerInjectable({
  id: "open-share-menu-listener",
  channel: openShareMenuChannel,
  getHandler: (di) => (link) => void di.inject(openShareMenuHandlerInjectable)(link),
});
