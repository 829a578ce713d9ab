/*
 * Starts the application in a window and, when that fails before loading, shows the reason there.
 */
import { provide } from "#core/container/injectable.ts";
import { reloadWindowInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { startOrTellInjectable } from "../start-or-tell.ts";
import { startWindowInjectionToken, tellWhyWindowCouldNotStart } from "./contracts.ts";

export const startWindowInjectable = provide(
  startWindowInjectionToken,
  (di) => () =>
    di.inject(startOrTellInjectable)(async (reason) => {
      await tellWhyWindowCouldNotStart(reason);
      // Reached only when the user has answered the message box, so a window that keeps failing
      // does not reload in a loop.
      di.inject(reloadWindowInjectionToken)();
    }),
);
