import { spawn } from "node:child_process";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { getOwnCommand } from "#desktop/main/system/installation.ts";
import {
  type RestartRequest,
  requestRestartOfAppInjectionToken,
  requestRestartOfAppInSafeModeInjectionToken,
  requestRestartOfAppOutOfSafeModeInjectionToken,
} from "../contracts.ts";
import { requestQuitOfAppInjectable } from "./contracts.ts";
import { implementForWindows } from "./implement.ts";
import { isAddress } from "./starts.ts";

const safeModeSwitch = "--safe-mode";

/** What was meant for that one start, and would be wrong to do again. */
const isForOneStart = (argument: string) =>
  isAddress(argument) || ["--hidden", "--clear-state"].includes(argument);

/** Ends the application, and starts it as it was started before, with the safe mode as it is now unless told. */
export const restartInjectable = getInjectable({
  id: "restart",
  causesSideEffects: true,
  instantiate: (di) => {
    const [program, ...ownParameters] = getOwnCommand();
    let startAgain: (() => void) | undefined;

    return async (isSafeMode = process.argv.includes(safeModeSwitch)) => {
      const parameters = process.argv
        .slice(2)
        .filter((argument) => argument !== safeModeSwitch && !isForOneStart(argument));

      if (!startAgain) {
        startAgain = () => {
          spawn(
            program,
            [...ownParameters, ...parameters, ...(isSafeMode ? [safeModeSwitch] : [])],
            {
              detached: true,
              stdio: "inherit",
            },
          );
        };
        // As the last thing this process does. Its successor waits until the user's data is free.
        process.once("exit", startAgain);
      }

      await di.inject(requestQuitOfAppInjectable)();

      if (startAgain && !di.inject(desktopInjectionToken).isEnding()) {
        // The user stays, and means no restart when he quits later.
        process.off("exit", startAgain);
        startAgain = undefined;
      }
    };
  },
});

const restartWith =
  (isSafeMode: boolean) =>
  (di: Di) =>
  ({ uiOrigin }: RestartRequest) => {
    const mode = isSafeMode ? "in" : "out of";
    di.inject(logInfoInjectionToken)(
      `[DESKTOP-SHELL]: restarting ${mode} safe mode, asked for by ${uiOrigin}`,
    );
    void di.inject(restartInjectable)(isSafeMode);
  };

export const requestRestartOfAppInSafeMode = implementForWindows(
  requestRestartOfAppInSafeModeInjectionToken,
  restartWith(true),
);

export const requestRestartOfAppOutOfSafeMode = implementForWindows(
  requestRestartOfAppOutOfSafeModeInjectionToken,
  restartWith(false),
);

export const requestRestartOfApp = implementForWindows(
  requestRestartOfAppInjectionToken,
  (di) => () => di.inject(restartInjectable)(),
);
