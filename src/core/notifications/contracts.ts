import type { ReactNode } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

export type NotificationOptions = {
  /** A notification takes the place of the one with the same id. */
  readonly id?: string;
  /** Milliseconds until it goes away by itself. With 0 it stays until the user closes it. */
  readonly timeout?: number;
  /** Called when the user dismisses the notification. */
  readonly onClose?: () => void;
  /** The cluster that it is about. The user reads its name, and has it in fewer lines while he is at another one. */
  readonly clusterId?: string | undefined;
};

/** Shows a notification, and gives what takes it away. */
export type ShowNotification = (
  message: ReactNode | Error,
  options?: NotificationOptions,
) => () => void;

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

/**
 * Shows failures that are over once the same is tried again:
 *
 *     const failures = createPassingFailures(showError);
 *     failures.forget("restart web");
 *     failures.show("restart web", "Failed to restart web", { clusterId });
 */
export const createPassingFailures = (showError: ShowNotification) => {
  const closers = new Map<string, () => void>();

  return {
    show: (key: string, message: ReactNode, options?: NotificationOptions): void =>
      void closers.set(key, showError(message, options)),
    /** Takes the last failure away. Call it with each new try. */
    forget: (key: string): void => {
      closers.get(key)?.();
      closers.delete(key);
    },
  };
};

/** Tells the message of whatever was thrown, or the given text where it has none. */
export const showCheckedErrorNotificationInjectionToken = getInjectionToken2<
  () => (error: unknown, fallback: string, options?: NotificationOptions) => void
>({ id: "show-checked-error-notification", cardinality: "zero-or-one" })();

/** Tells notifications of the cluster that they are about. */
export const clusterOfNotificationInjectionToken = getInjectionToken2<
  () => (clusterId: string) => {
    readonly name: string | undefined;
    /** The user is at another cluster. */
    readonly isElsewhere: boolean;
  }
>({ id: "cluster-of-notification", cardinality: "zero-or-one" })();

/** Takes all notifications of the window away. */
export const closeAllNotificationsInjectionToken = getInjectionToken2<() => () => void>({
  id: "close-all-notifications-injection-token",
  cardinality: "zero-or-one",
})();

type ErrorClass = abstract new (...parameters: never) => Error;

/**
 * Lets a function tell the user when it fails with an error of a kind. The error is thrown on:
 *
 *     const load = withErrorNotificationFor(RequestError)(loadPods);
 */
export const withErrorNotificationForInjectionToken = getInjectionToken2<
  () => (
    errorClass: ErrorClass,
  ) => <Arguments extends readonly unknown[], Result>(
    work: (...args: Arguments) => Result,
  ) => (...args: Arguments) => Result
>({ id: "with-error-notification-for-injection-token", cardinality: "zero-or-one" })();

export type ShownNotification = {
  readonly id: string;
  readonly message: ReactNode;
  readonly status: "ok" | "error" | "info";
};

export const listShownNotificationsInjectionToken = getInjectionToken2<
  () => () => readonly ShownNotification[]
>({ id: "list-shown-notifications", cardinality: "zero-or-one" })();

/** As if the user had closed it. Answers whether it was there. */
export const dismissNotificationInjectionToken = getInjectionToken2<() => (id: string) => boolean>({
  id: "dismiss-notification",
  cardinality: "zero-or-one",
})();
