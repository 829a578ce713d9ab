import type { ReactNode } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

export type NotificationOptions = {
  /** A notification takes the place of the one with the same id. */
  readonly id?: string;
  /** Milliseconds until it goes away by itself. */
  readonly timeout?: number;
  /** Called when the user dismisses the notification. */
  readonly onClose?: () => void;
};

/** Shows a notification, and gives what takes it away. */
export type ShowNotification = (message: ReactNode, options?: NotificationOptions) => () => void;

export const showErrorNotificationInjectionToken = getInjectionToken2<() => ShowNotification>({
  id: "show-error-notification-injection-token",
  cardinality: "zero-or-one",
})();

export const showInfoNotificationInjectionToken = getInjectionToken2<() => ShowNotification>({
  id: "show-info-notification",
  cardinality: "zero-or-one",
})();

export const showSuccessNotificationInjectionToken = getInjectionToken2<() => ShowNotification>({
  id: "show-success-notification-injection-token",
  cardinality: "zero-or-one",
})();
