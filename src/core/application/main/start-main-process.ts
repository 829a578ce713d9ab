import { getInjectable } from "#core/container/injectable.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-shell/main/contracts.ts";
import { startOrTellInjectable } from "../start-or-tell.ts";
import { startMainProcessInjectionToken } from "./contracts.ts";

export const startMainProcessInjectable = getInjectable({
  id: "start-main-process",
  injectionToken: startMainProcessInjectionToken,
  instantiate: (di) => () =>
    di.inject(startOrTellInjectable)(async (reason) => {
      await di
        .inject(showErrorPopupInjectable)("Ostrel Error", reason)
        // Without a shell there is no window to say it in.
        .catch(() => console.error(reason));
      di.inject(forceAppExitInjectable)();
    }),
});
