/*
 * Opens web links in the user's browser when windows ask for it, and rejects other links before
 * they reach the system.
 */
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { openExternally } from "#desktop/main/system/open-externally.ts";
import { openLinkInBrowserInjectionToken } from "../contracts.ts";
import { implementForWindows } from "./implement.ts";

/** Any other scheme could start any program. */
const webProtocols = ["http:", "https:"];

export const openLinkInBrowser = implementForWindows(
  openLinkInBrowserInjectionToken,
  (di) => async (url) => {
    if (!webProtocols.includes(new URL(url).protocol)) {
      throw new TypeError(
        `${url} is not an http(s) URL (lacks protocol ${webProtocols.join(", ")})`,
      );
    }

    di.inject(logDebugInjectionToken)(`Opening shell for url ${url}`);
    await openExternally(url);
  },
);
