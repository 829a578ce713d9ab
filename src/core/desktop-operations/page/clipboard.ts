/*
 * Writes text to the browser's clipboard and reads it back. Copying is fire and forget: failures
 * go to the log. Reading leaves them to the caller as a rejected promise.
 */
import { copyingEventName } from "#core/ai-tool-driving/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { copyToClipboardInjectionToken, readClipboardTextInjectionToken } from "../contracts.ts";

export const copyToClipboardInjectable = getInjectable({
  id: "copy-to-clipboard",
  injectionToken: copyToClipboardInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const logWarning = di.inject(logWarningInjectionToken);

    return (text) => {
      // `dispatchEvent` gives false once a listener has called `preventDefault`, which works only
      // because the event is cancelable. Such a listener thereby keeps the text from the
      // clipboard.
      if (!dispatchEvent(new Event(copyingEventName, { cancelable: true }))) {
        return;
      }

      // Where the clipboard is not there at all, the call itself throws.
      Promise.try(() => navigator.clipboard.writeText(text)).catch((error: unknown) =>
        logWarning("[CLIPBOARD]: Failed to copy text to the clipboard", error),
      );
    };
  },
});

export const readClipboardTextInjectable = getInjectable({
  id: "read-clipboard-text",
  injectionToken: readClipboardTextInjectionToken,
  causesSideEffects: true,
  // Being async, this rejects where there is no clipboard, instead of throwing at the call.
  instantiate: () => async () => navigator.clipboard.readText(),
});
