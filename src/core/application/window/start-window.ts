/*
 * Starts a window through `startOrTellInjectable`, and gives it a callback that shows the reason
 * for a failure and then reloads the window.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { drawMessageBox } from "#desktop/window/dialogs/message-box.ts";
import { reloadWindowInjectionToken } from "#shell/windows/contracts.ts";
import { startOrTellInjectable } from "../start-or-tell.ts";
import { startWindowInjectionToken } from "./contracts.ts";

export const startWindowInjectable = getInjectable({
  id: "start-window",
  injectionToken: startWindowInjectionToken,
  instantiate: (di) => () =>
    di.inject(startOrTellInjectable)(async (reason) => {
      await drawMessageBox({
        type: "error",
        title: "Ostrel Error",
        message: "This window could not start.",
        detail: reason,
        buttons: ["Reload"],
      });
      // The box is awaited first, so that the user can read the reason. Its answer is not looked
      // at, as there is just one button.
      di.inject(reloadWindowInjectionToken)();
    }),
});
