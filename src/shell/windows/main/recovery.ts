/*
 * Decides what happens to a window whose page crashed or hangs, and carries it out through the
 * functions that the window hands over. A crash is counted by window id and leads to a reload, a
 * restart in safe mode or giving up. A hang leads to a question to the user, and choosing to
 * reload ends the page's process, so that the crash path does the rest. The state of the question
 * belongs to one opening of a window, whereas the crash counts outlast it.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import type { MessageBoxOptions } from "#desktop/contracts.ts";
import { troublesOfWindowInjectionToken } from "./contracts.ts";

const reloadsOfCrashedWindowAllowed = 8;
const periodOfReloadsOfCrashedWindow = 5 * 60 * 1000;

type Recovery = "reload" | "restart-in-safe-mode" | "none";

/** The decision about a window whose page has gone. Extensions may be to blame, which safe mode leaves out. */
export const decideRecoveryInjectable = make("decide-recovery", (di) => {
  // Times of crashes by window id. They are held outside the returned function, so a window that
  // is closed and opened again under the same id keeps its count.
  const crashes = new Map<string, readonly number[]>();

  return (windowId: string): Recovery => {
    const now = Date.now();
    // Old times are dropped before the present one is added, so the list includes this crash. One
    // exactly five minutes old no longer counts.
    const recent = (crashes.get(windowId) ?? [])
      .filter((time) => now - time < periodOfReloadsOfCrashedWindow)
      .concat(now);
    crashes.set(windowId, recent);

    // With 8 crashes in the period the window is still reloaded, with the ninth it isn't.
    if (recent.length <= reloadsOfCrashedWindowAllowed) {
      return "reload";
    }

    return di.inject(isSafeModeInjectionToken) ? "none" : "restart-in-safe-mode";
  };
});

const question: MessageBoxOptions = {
  type: "warning",
  message: "The Ostrel window is not responding.",
  detail:
    "It may come back on its own. Reloading it starts what it shows over, running terminals included.",
  buttons: ["Wait", "Reload"],
  defaultButton: 0,
  cancelButton: 0,
};

/**
 * The index of "Reload" in the buttons above, so the two must change together.
 */
const reloadButton = 1;

/** Who has chosen to wait is asked again after this time, in milliseconds. */
const timeoutOfAnswerOfPage = 30_000;

export const recoverWindowsInjectable = getInjectable({
  id: "recover-windows",
  injectionToken: troublesOfWindowInjectionToken,
  instantiate:
    (di) =>
    ({ id, kind, reload, ask, crashRenderer, giveUp }) => {
      const logError = di.inject(logErrorInjectionToken);
      // Set while a question is open. Its identity also tells whether an answer still belongs to
      // the current question.
      let asking: AbortController | undefined;
      /** Since the last question, while the user may be asked again. */
      let timeWaited: number | undefined;

      const tell = (action: string, userInteraction: boolean, params = {}) =>
        di.inject(tellTelemetryInjectionToken)({
          name: "window",
          action,
          userInteraction,
          params: { window: kind, ...params },
        });

      const askWhetherToReload = async () => {
        const thisAsking = new AbortController();
        asking = thisAsking;
        timeWaited = undefined;

        // A failure is logged and leaves no answer, so it goes the way of waiting below.
        const answer = await ask(question, thisAsking.signal).catch((error: unknown) =>
          logError(`[WINDOW-RECOVERY]: asking whether to reload window "${id}" failed`, error),
        );

        // The page has answered or gone in the meantime, so a late click must not end the process
        // of a page that works again.
        if (asking !== thisAsking) {
          return;
        }

        asking = undefined;

        if (answer === reloadButton) {
          tell("unresponsive-answer", true, { answer: "reload" });
          // As after any other end of the page, the window is then reloaded.
          await crashRenderer();
          return;
        }

        // Also after a question that could not be asked.
        timeWaited = 0;

        if (answer !== undefined) {
          tell("unresponsive-answer", true, { answer: "wait" });
        }
      };

      // Clearing the controller as well as aborting it makes the pending question drop its answer,
      // even one given before the abort took effect.
      const forgetPage = () => {
        asking?.abort();
        asking = undefined;
        timeWaited = undefined;
      };

      return {
        renderProcessGone: async ({ reason, exitCode }) => {
          forgetPage();
          // Deciding also records the crash, so it must be called just once for each.
          const recovery = di.inject(decideRecoveryInjectable)(id);
          logError(`[WINDOW-RECOVERY]: recovering window "${id}" from a crash by: ${recovery}`);
          tell("render-process-gone", false, { reason, exitCode, recovery });

          if (recovery === "reload") {
            // Its user may close it meanwhile.
            await reload()
              .catch(unlessConnectionEnded)
              .catch((error: unknown) =>
                logError(`[WINDOW-RECOVERY]: reloading window "${id}" failed`, error),
              );
          } else if (recovery === "restart-in-safe-mode") {
            di.inject(requestRestartOfAppInSafeModeInjectionToken)({
              uiOrigin: "window-crash-recovery",
            });
          } else {
            giveUp();
          }
        },

        unresponsive: () => {
          tell("unresponsive", false);

          if (!asking) {
            void askWhetherToReload();
          }
        },

        stillUnresponsive: (milliseconds) => {
          // Either a question is open or none has been answered yet, so there is no waiting to
          // count.
          if (timeWaited === undefined) {
            return;
          }

          timeWaited += milliseconds;

          // Asking clears the time before it first yields, so the next report can't open a second
          // question.
          if (timeWaited >= timeoutOfAnswerOfPage) {
            void askWhetherToReload();
          }
        },

        responsive: () => {
          // Must be looked at before the page is forgotten, which clears it.
          if (asking) {
            tell("responsive-again", false);
          }

          forgetPage();
        },
      };
    },
});
