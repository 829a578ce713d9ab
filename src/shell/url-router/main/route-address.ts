/*
 * Checks an address, has the application window shown, calls main's own route and then tells the
 * window how that went. Main's handler runs at once, while the message waits for a complete
 * window. An error in parsing, in the checks or in the handler ends in one catch, which sends it
 * as a message and logs it.
 */
import { when } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  applicationWindowInjectionToken,
  applicationWindowIsCompleteInjectionToken,
} from "#shell/windows/main/contracts.ts";
import { ostrelProtocolInternalChannel, ostrelProtocolInvalidChannel } from "../contracts.ts";
import { ostrelProtocolRoutesInjectable } from "../routes.ts";

/** Opens an address of our own scheme, whoever wrote it. */
export const routeAddressInjectable = make("route-address", (di) => {
  const logInfo = di.inject(logInfoInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const routes = di.inject(ostrelProtocolRoutesInjectable);
  const isWindowComplete = di.inject(applicationWindowIsCompleteInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  const open = (rawUrl: string) => {
    const address = new URL(rawUrl);

    if (address.protocol !== "ostrel:") {
      throw new Error("invalid protocol");
    }

    // Not awaited, so routing goes on while the window starts, and a failure to start is just
    // logged. It stands before the check of the host, so a wrong host still brings up the window.
    di.inject(applicationWindowInjectionToken)
      .start()
      .catch((error) => logError("[PROTOCOL ROUTER]: could not show the window", error));

    if (address.host !== "app") {
      throw new Error("invalid host");
    }

    logInfo(`[PROTOCOL ROUTER]: routing ${address}`);
    const attempt = routes.route(address);

    // Sends at once if the window is complete, else as soon as it is, and then stops watching.
    when(
      () => isWindowComplete.get(),
      () => sendMessage(ostrelProtocolInternalChannel, { rawUrl: address.href, attempt }),
    );
  };

  return (rawUrl: string): void => {
    try {
      open(rawUrl);
    } catch (error) {
      const text = formatUnknownError(error) || "unknown error";
      // Carries the text as it came, since an address that can't be parsed has no normalized form.
      sendMessage(ostrelProtocolInvalidChannel, { rawUrl, error: text });
      logError(`[PROTOCOL ROUTER]: ${text}`, { rawUrl });
    }
  };
});
