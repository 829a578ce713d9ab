import { getInjectable } from "#core/container/injectable.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-shell/main/contracts.ts";
import { closeApplicationInjectionToken } from "../contracts.ts";
import { startOrTellInjectable } from "../start-or-tell.ts";
import { waitAtMost } from "../wait-at-most.ts";
import { startMainProcessInjectionToken } from "./contracts.ts";

const longestClose = 10_000;

export const startMainProcessInjectable = getInjectable({
  id: "start-main-process",
  injectionToken: startMainProcessInjectionToken,
  instantiate: (di) => () =>
    di.inject(startOrTellInjectable)(async (reason) => {
      await di
        .inject(showErrorPopupInjectable)("Ostrel Error", reason)
        // Without a shell there is no window to say it in.
        .catch(() => console.error(reason));
      // Files are still being written, the log that tells of the failure among them.
      await waitAtMost(longestClose, di.inject(closeApplicationInjectionToken)());
      di.inject(forceAppExitInjectable)();
    }),
});
