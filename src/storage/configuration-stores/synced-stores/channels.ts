import { memoize } from "es-toolkit";
import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";

/** How main and windows exchange the models of a store. */
export const getSyncChannels = memoize((name: string) => ({
  initialize: getRequestChannel<void, { readonly path: string; readonly model: unknown }>(
    `electron-sync-store:renderer:initialize:${name}`,
  ),
  toMain: getRequestChannel<unknown>(`electron-sync-store:renderer-main:${name}`),
  toWindows: getMessageChannel<unknown>(`electron-sync-store:main-renderer:${name}`),
}));
