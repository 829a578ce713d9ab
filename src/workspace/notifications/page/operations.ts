import { getInjectable, make, provide } from "#core/container/injectable.ts";
import {
  closeAllNotificationsInjectionToken,
  dismissNotificationInjectionToken,
  listShownNotificationsInjectionToken,
  type ShowNotification,
  showCheckedErrorNotificationInjectionToken,
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
  withErrorNotificationForInjectionToken,
} from "#core/notifications/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatError } from "#core/utilities/errors/error-texts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { toPlainWords } from "#core/utilities/errors/plain-words.ts";
import { isPromise } from "#core/utilities/promises/promises.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { NotificationStatus } from "./notification.ts";
import { createShownOrder } from "./shown-order.ts";
import { createNotificationStack } from "./stack.ts";
import { NotificationsStore } from "./store.ts";

/** Until notifications go away by themselves, in milliseconds. Errors stay until the user has seen them. */
const defaultTimeouts: Readonly<Record<NotificationStatus, number>> = {
  ok: 5_000,
  info: 10_000,
  error: 0,
};

export const shownOrderInjectable = make("shown-order-of-notifications", createShownOrder);

export const notificationsStoreInjectable = make(
  "notifications-store",
  (di) =>
    new NotificationsStore({
      setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
      shownOrder: di.inject(shownOrderInjectable),
    }),
);

export const notificationStacksInjectable = make("notification-stacks", (di) =>
  Object.values(NotificationStatus).map((status) =>
    createNotificationStack(
      di.inject(notificationsStoreInjectable),
      di.inject(shownOrderInjectable),
      status,
    ),
  ),
);

const getShowInjectable = (
  id: string,
  status: NotificationStatus,
  injectionToken: typeof showErrorNotificationInjectionToken,
) =>
  getInjectable({
    id,
    injectionToken,
    instantiate: (di): ShowNotification => {
      const { add } = di.inject(notificationsStoreInjectable);

      return (message, options) =>
        add({
          timeout: defaultTimeouts[status],
          ...options,
          message: isErrorObject(message)
            ? formatError(message)
            : isString(message)
              ? toPlainWords(message)
              : message,
          status,
        });
    },
  });

export const showErrorNotificationInjectable = getShowInjectable(
  "show-error-notification",
  "error",
  showErrorNotificationInjectionToken,
);

export const showInfoNotificationInjectable = getShowInjectable(
  "show-info-notification",
  "info",
  showInfoNotificationInjectionToken,
);

export const showSuccessNotificationInjectable = getShowInjectable(
  "show-success-notification",
  "ok",
  showSuccessNotificationInjectionToken,
);

export const showCheckedErrorNotificationInjectable = provide(
  showCheckedErrorNotificationInjectionToken,
  (di) => (error, fallback, options) =>
    di.inject(showErrorNotificationInjectable)(
      isErrorObject(error) && error.message ? error.message : fallback,
      options,
    ),
);

export const closeAllNotificationsInjectable = provide(
  closeAllNotificationsInjectionToken,
  (di) => () => {
    const { notifications, remove } = di.inject(notificationsStoreInjectable);

    for (const { id } of [...notifications]) {
      remove(id);
    }
  },
);

export const withErrorNotificationForInjectable = provide(
  withErrorNotificationForInjectionToken,
  (di) =>
    (errorClass) =>
    <Arguments extends readonly unknown[], Result>(work: (...args: Arguments) => Result) => {
      const tell = (error: unknown): never => {
        if (error instanceof errorClass) {
          di.inject(showErrorNotificationInjectable)(error.message);
        }

        throw error;
      };

      return (...args: Arguments): Result => {
        try {
          const outcome = work(...args);

          return (isPromise(outcome) ? outcome.catch(tell) : outcome) as Result;
        } catch (error) {
          return tell(error);
        }
      };
    },
);

export const listShownNotificationsInjectable = provide(
  listShownNotificationsInjectionToken,
  (di) => () => di.inject(notificationsStoreInjectable).notifications.slice(),
);

export const dismissNotificationInjectable = provide(
  dismissNotificationInjectionToken,
  (di) => di.inject(notificationsStoreInjectable).dismiss,
);
