/*
 * Reports two kinds of breakdown in a window: content that failed to render, and a page that went
 * down and was loaded again. The first is logged, sent as telemetry and then passed to the
 * registered listeners. The second is recognised after the reload by a search parameter in the
 * address, which is taken out as it is read, and the user hears of it here only when no other
 * registered party answers that it tells him.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { reloadWindowInjectionToken } from "#core/desktop-shell/window/contracts.ts";
import {
  tellsOfWindowGoingDownInjectionToken,
  wentDownSearchParam,
  windowContentFailedInjectionToken,
} from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { drawMessageBox } from "#desktop/window/dialogs/message-box.ts";

/** The window is empty then, until it is reloaded. */
export const tellOfWindowContentFailureInjectable = getInjectable({
  id: "tell-of-window-content-failure",
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);

    return (error: unknown) => {
      logError("[REACT-APPLICATION]: what the window shows failed to render", error);

      for (const send of di.injectMany(sendErrorTelemetryEventInjectionToken)) {
        // Not awaited, so slow telemetry doesn't hold back the listeners below.
        void send(error, { name: "window", action: "content-failed", userInteraction: false });
      }

      for (const tell of di.injectMany(windowContentFailedInjectionToken)) {
        // Caught for each listener, so that one that throws doesn't keep the next from being told.
        try {
          tell(error);
        } catch (failure) {
          logError("[REACT-APPLICATION]: telling of the failure failed", failure);
        }
      }
    };
  },
});

export const reloadWindowInjectable = getInjectable({
  id: "reload-window",
  injectionToken: reloadWindowInjectionToken,
  causesSideEffects: true,
  instantiate: () => () => location.reload(),
});

/** Whether main has loaded this page because the one before went down. It is true once. */
export const pageBeforeWentDownInjectable = getInjectable({
  id: "page-before-went-down",
  causesSideEffects: true,
  instantiate: () => () => {
    const address = new URL(location.href);
    const isTold = address.searchParams.has(wentDownSearchParam);

    if (isTold) {
      address.searchParams.delete(wentDownSearchParam);
      // Replaces the history entry and keeps its state. A later reload then no longer carries the
      // parameter, and an ordinary reload isn't taken for a breakdown.
      history.replaceState(history.state, "", address);
    }

    return isTold;
  },
});

export const tellIfWindowWentDownInjectable = getInjectable({
  id: "tell-if-window-went-down",
  instantiate: (di) => {
    const pageBeforeWentDown = di.inject(pageBeforeWentDownInjectable);
    const logError = di.inject(logErrorInjectionToken);

    const isToldByOthers = async () => {
      const answers = await Promise.all(
        di.injectMany(tellsOfWindowGoingDownInjectionToken).map(async (isTelling) => {
          // A failure counts as "no". Otherwise one rejection would reject `Promise.all`, and the
          // user would not be told at all.
          try {
            return await isTelling();
          } catch (error) {
            logError(
              "[REACT-APPLICATION]: asking whether anyone tells of the window going down failed",
              error,
            );

            return false;
          }
        }),
      );

      return answers.includes(true);
    };

    return async () => {
      // The address comes first: the others are asked only after a breakdown, and the parameter is
      // gone whoever tells of it.
      if (!pageBeforeWentDown() || (await isToldByOthers())) {
        return;
      }

      const message = "The Ostrel window stopped working, so Ostrel reloaded it.";

      try {
        // Only the first notifier is used. Where none is registered, a message box says the same.
        const [showNotification] = di.injectMany(showErrorNotificationInjectionToken);

        if (showNotification) {
          showNotification(message, { id: "window-went-down" });
        } else {
          await drawMessageBox({ type: "error", message });
        }
      } catch (error) {
        logError("[REACT-APPLICATION]: telling of the window going down failed", error);
      }
    };
  },
});
