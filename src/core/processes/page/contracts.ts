import { getInjectionToken } from "#core/container/injection-token.ts";
import { drawMessageBox } from "#desktop/page/dialogs/message-box.ts";

/** Starts the application in a window. When it fails before it has loaded, the user can try again. */
export const startWindowInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "start-window",
});

/** Waits until the user wants to try again. */
export const tellWhyWindowCouldNotStart = (reason: string): Promise<unknown> =>
  drawMessageBox({
    type: "error",
    title: "Ostrel Error",
    message: "This window could not start.",
    detail: reason,
    buttons: ["Reload"],
  });
