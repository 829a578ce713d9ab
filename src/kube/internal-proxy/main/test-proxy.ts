/*
 * Once the application is loaded, asks the proxy for its version over HTTPS and compares the
 * answer with the version of the running application. A match is only logged. Another version is
 * logged as an error and ends the app, while a failed request also shows a popup with hints before
 * the exit.
 */
import { get } from "node:https";
import { json as readJson } from "node:stream/consumers";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  applicationVersionInjectionToken,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  ostrelProxyCertificateInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "../contracts.ts";

/** Finds out whether programs reach our server as they will, which something on the computer may prevent. */
export const testProxyInjectable = getInjectable({
  id: "test-proxy",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const address = di.inject(serverAddressForInternalApisInjectionToken);
      // Awaited outside the `try` below, so a failure to get the certificate rejects `run` and
      // shows no popup.
      const certificate = await di.inject(ostrelProxyCertificateInjectionToken);
      const logInfo = di.inject(logInfoInjectionToken);
      const logError = di.inject(logErrorInjectionToken);
      const exit = di.inject(forceAppExitInjectable);

      const askForVersion = async () => {
        // `get` reports by events, which this promise joins: a JSON body resolves it, while an
        // unreadable body or a connection error rejects it. The status code plays no part.
        const { promise, resolve, reject } = Promise.withResolvers<unknown>();
        // `ca` takes the place of Node's default authorities for this request, so the proxy's
        // certificate has to verify against this one.
        get(`${address}/version`, { ca: certificate })
          .on("response", (response) => readJson(response).then(resolve, reject))
          .on("error", reject);

        return (await promise) as { readonly version?: unknown };
      };

      logInfo("🔎 Testing OstrelProxy connection ...");

      try {
        const { version } = await askForVersion();

        // An answer without a `version` gives undefined and counts as a mismatch, too.
        if (version !== di.inject(applicationVersionInjectionToken)) {
          logError("Proxy server responded with invalid response");
          exit();
          return;
        }

        logInfo("⚡ OstrelProxy connection OK");
      } catch (error) {
        const reason = formatUnknownError(error);
        const hostsFile = di.inject(isWindowsInjectionToken)
          ? "C:\\windows\\system32\\drivers\\etc\\hosts"
          : "/etc/hosts";
        logError(`🛑 OstrelProxy: failed connection test: ${reason}`);
        // Awaited before `exit`, since leaving at once could take the message away unread.
        await di.inject(showErrorPopupInjectable)(
          "Ostrel Proxy Error",
          [
            `Failed connection test: ${reason}`,
            "Check to make sure that no other versions of Ostrel are running",
            `Check ${hostsFile} to make sure that it is clean and that the localhost loopback is at the top and set to 127.0.0.1`,
            "If you have HTTP_PROXY or http_proxy set in your environment, make sure that the localhost and the ipv4 loopback address 127.0.0.1 are added to the NO_PROXY environment variable.",
          ].join("\n\n"),
        );
        exit();
      }
    },
  }),
});
