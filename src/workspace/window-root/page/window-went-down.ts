/*
 * Tells the user after a reload that the window had stopped working. A search parameter in the
 * page's address is the sign: the first injectable reads it, takes it out of the address and
 * remembers the answer, and the second asks for that before anything else. It stays silent if
 * another registered teller says that it tells of this.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  pageBeforeWentDownInjectionToken,
  tellsOfWindowGoingDownInjectionToken,
  wentDownSearchParam,
} from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { drawMessageBox } from "#desktop/page/dialogs/message-box.ts";

/** The address tells it until it is first asked for. */
export const pageBeforeWentDownInjectable = getInjectable({
  id: "page-before-went-down",
  injectionToken: pageBeforeWentDownInjectionToken,
  causesSideEffects: true,
  instantiate: () => {
    // Undefined means that nobody has asked yet. Later calls get the remembered answer, as the
    // address has lost the parameter by then.
    let isTold: boolean | undefined;

    return () => {
      if (isTold === undefined) {
        const address = new URL(location.href);
        isTold = address.searchParams.has(wentDownSearchParam);

        if (isTold) {
          address.searchParams.delete(wentDownSearchParam);
          // Replaces the history entry and keeps its state, so a later reload by the user doesn't
          // find the parameter again.
          history.replaceState(history.state, "", address);
        }
      }

      return isTold;
    };
  },
});

export const tellIfWindowWentDownInjectable = make("tell-if-window-went-down", (di) => {
  const pageBeforeWentDown = di.inject(pageBeforeWentDownInjectable);
  const logError = di.inject(logErrorInjectionToken);

  const isToldByOthers = async () => {
    const answers = await Promise.all(
      di.injectMany(tellsOfWindowGoingDownInjectionToken).map(async (isTelling) => {
        // A teller that throws or rejects counts as not telling, so its failure can't silence the
        // message.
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
    if (!pageBeforeWentDown() || (await isToldByOthers())) {
      return;
    }

    const message = "The Ostrel window stopped working, so Ostrel reloaded it.";

    try {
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
});
