import type { MainProcess } from "../connection/main-process.ts";
import type { Peer } from "../connection/peer.ts";
import type { Services } from "../connection/services.ts";
import { connectToMain } from "./connect.ts";
import { watchWhoAsks } from "./dialogs/leave-typing-out.ts";
import { serveDialogsAndMenus } from "./serve-dialogs-and-menus.ts";
import { tellPageState } from "./tell-page-state.ts";
import { tellPointer } from "./tell-pointer.ts";

/**
 * Makes this page one of the application, with all that main does through it. To be called by the
 * page's first script; `services` is what the page does for main.
 */
export const startPage = async (services: Services<Peer>): Promise<MainProcess> => {
  watchWhoAsks();
  serveDialogsAndMenus(services);
  tellPointer(services);
  const main = await connectToMain(services);
  tellPageState(main);

  return main;
};
