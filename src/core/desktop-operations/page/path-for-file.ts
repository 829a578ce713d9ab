/*
 * Finds the path of a file the user gave to the page, with the help of the main process, and
 * offers the same function to extensions as `getPathForFile`.
 */
import { getInjectable, provide } from "#core/container/injectable.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { pathOfFile } from "#desktop/page/path-of-file.ts";
import { getPathForFileInjectionToken } from "../contracts.ts";
import { webUtilsInjectionToken } from "./contracts.ts";

export const getPathForFileInjectable = getInjectable({
  id: "get-path-for-file",
  injectionToken: getPathForFileInjectionToken,
  causesSideEffects: true,
  // The main process is injected at each call, so creating this function doesn't yet need a
  // connection.
  instantiate: (di) => (file) => pathOfFile(di.inject(mainProcessInjectionToken), file),
});

export const webUtilsInjectable = provide(webUtilsInjectionToken, (di) => ({
  getPathForFile: di.inject(getPathForFileInjectionToken),
}));
