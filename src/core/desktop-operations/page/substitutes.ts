/*
 * Replaces, for tests, what would touch the real clipboard, files, page or main process. The
 * functions are overridden through their injectables, whereas the connection to main gets a
 * default double under its token.
 */
import {
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import { copyToClipboardInjectable, readClipboardTextInjectable } from "./clipboard.ts";
import { getPathForFileInjectable } from "./path-for-file.ts";
import { reloadWindowInjectable } from "./reload-window.ts";

/**
 * The double of the main process has `send` alone, and the cast hides that from the compiler. A
 * test that reaches for another member finds it undefined and must bring its own double.
 */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverrideForFunction(copyToClipboardInjectable),
    getGlobalOverrideForFunction(readClipboardTextInjectable),
    getGlobalOverrideForFunction(getPathForFileInjectable),
    getGlobalOverrideForFunction(reloadWindowInjectable),
  ],
  defaultOverrides: [
    // Tests pass on messages and calls themselves, and join no processes.
    registerDefaultTestDouble(
      mainProcessInjectionToken,
      () => () => ({ send: noop }) as unknown as MainProcess,
    ),
  ],
});
