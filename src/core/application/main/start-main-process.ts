import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
} from "#shell/desktop-shell/main/contracts.ts";
import { startApplicationInjectionToken } from "../contracts.ts";
import { waitUntilApplicationHasLoadedInjectable } from "../start-application.ts";
import { startMainProcessInjectionToken } from "./contracts.ts";

export const startMainProcessInjectable = getInjectable({
  id: "start-main-process",
  injectionToken: startMainProcessInjectionToken,
  instantiate: (di) => async () => {
    const logError = di.inject(logErrorInjectionToken);
    let hasLoaded = false;
    void di
      .inject(waitUntilApplicationHasLoadedInjectable)()
      .then(() => {
        hasLoaded = true;
      });

    try {
      await di.inject(startApplicationInjectionToken)();
    } catch (error) {
      logError("[APPLICATION]: Starting failed", error);

      if (hasLoaded) {
        return;
      }

      const reason = formatUnknownError(error);
      await di
        .inject(showErrorPopupInjectable)("Ostrel Error", reason)
        // Without a shell there is no window to say it in.
        .catch(() => console.error(reason));
      di.inject(forceAppExitInjectable)();
    }
  },
});
