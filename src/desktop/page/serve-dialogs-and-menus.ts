import type { Peer } from "../connection/peer.ts";
import type { Services } from "../connection/services.ts";
import { type Release, releaseAll } from "../events.ts";
import { serveDialogs } from "./dialogs/serve-dialogs.ts";
import { serveAccelerators } from "./menus/accelerators.ts";
import { keepBrowserKeys } from "./menus/browser-keys.ts";
import { serveContextMenu } from "./menus/context-menu.ts";
import { serveMenus } from "./menus/serve-menus.ts";
import { refuseStrayDrops } from "./menus/stray-drops.ts";

/**
 * Gives a page the dialogs, menus and keys of a desktop application. Its start calls this once,
 * before main connects.
 */
export const serveDialogsAndMenus = (services: Services<Peer>): Release => {
  const releases = [
    ...serveDialogs(services),
    ...serveMenus(services),
    // Before the browser's keys, which are free for the application to use.
    ...serveAccelerators(services),
    keepBrowserKeys(),
    ...serveContextMenu(services),
    ...refuseStrayDrops(),
  ];

  return () => releaseAll(releases);
};
