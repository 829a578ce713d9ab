import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  forceAppExitInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { tellFailedStart } from "#desktop/main/tell-failed-start.ts";
import { startOrTellInjectable } from "../start-or-tell.ts";
import { startMainProcessInjectionToken } from "./contracts.ts";

const longestClose = 5_000;

/** How long a start may go on after an error that nothing caught. */
const patience = 10_000;

export const startMainProcessInjectable = provide(
  startMainProcessInjectionToken,
  (di) => async () => {
    // It would end the process without a word to the user. Often the start does not need what has failed,
    // but it may also wait for that for ever.
    const uncaught = Promise.withResolvers<never>();
    const onUncaught = (error: Error) => setTimeout(uncaught.reject, patience, error);
    process.on("uncaughtException", onUncaught);

    await di.inject(startOrTellInjectable)(async (reason) => {
      await di
        .inject(showErrorPopupInjectable)("Ostrel Error", reason)
        // Without a shell there is no window of ours to say it in.
        .catch(() => {
          console.error(reason);
          tellFailedStart(reason);
        });
      // Files are still being written, the log that tells of the failure among them.
      await waitAtMost(longestClose, di.inject(closeApplicationInjectionToken)());
      di.inject(forceAppExitInjectable)();
    }, uncaught.promise);
    process.off("uncaughtException", onUncaught);
  },
);
