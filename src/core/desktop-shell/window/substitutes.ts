/*
 * Replaces the clipboard functions and the lookup of file paths in tests of a window, so that none
 * of them reaches the real browser or desktop.
 */
import {
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { copyToClipboardInjectable, readClipboardTextInjectable } from "./clipboard.ts";
import { getPathForFileInjectable } from "./path-for-file.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverrideForFunction(copyToClipboardInjectable),
    getGlobalOverrideForFunction(readClipboardTextInjectable),
    getGlobalOverrideForFunction(getPathForFileInjectable),
  ],
});
