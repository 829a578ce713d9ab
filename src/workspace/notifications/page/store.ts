import { action, observable } from "mobx";
import type { SetTimer } from "#core/timers/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Notification, NotificationStatus } from "./notification.ts";
import type { ShownOrder } from "./shown-order.ts";

/** From this number on, the notifications of a status are drawn as a pile. */
export const stackingThreshold = 4;

/** The notifications that a window shows. Those of one status stand together. */
export class NotificationsStore {
  readonly notifications = observable.array<Notification>([], { deep: false });
  /** Where the user has opened the pile. */
  readonly expandedStatuses = observable.set<NotificationStatus>();
  /** While the user points at notifications or is in them, none of that status goes away by itself. */
  readonly pointedStatuses = new Set<NotificationStatus>();
  readonly focusedStatuses = new Set<NotificationStatus>();
  readonly autoHideTimers = new Map<string, Disposer>();
  readonly shownFromById = new Map<string, string>();
  readonly #setTimer: SetTimer;
  readonly #shownOrder: ShownOrder;
  #lastNumber = 0;

  constructor(dependencies: {
    readonly setControlledTimeout: SetTimer;
    readonly shownOrder: ShownOrder;
  }) {
    this.#setTimer = dependencies.setControlledTimeout;
    this.#shownOrder = dependencies.shownOrder;
  }

  readonly getById = (id: string) => this.notifications.find((its) => its.id === id);

  readonly notificationsOf = (status: NotificationStatus) =>
    this.notifications.filter((its) => its.status === status);

  readonly isExpanded = (status: NotificationStatus) => this.expandedStatuses.has(status);

  /** Shows a notification in the place of one with the same id, and gives what takes it away. */
  readonly add = action(
    (given: Omit<Notification, "id"> & { readonly id?: string }, origin?: string): Disposer => {
      const id = given.id ?? `notification_${++this.#lastNumber}`;
      const replaced = this.getById(id);

      if (replaced) {
        this.notifications.remove(replaced);
      }

      const notification = { ...given, id };
      this.notifications.push(notification);

      if (replaced && replaced.status !== given.status) {
        this.#settle(replaced.status);
      }

      this.#shownOrder.shown(id);

      if (origin === undefined) {
        this.shownFromById.delete(id);
      } else {
        this.shownFromById.set(id, origin);
      }

      this.#stopTimer(id);

      if (!this.#isHeld(given.status)) {
        this.#startTimer(notification);
      }

      return () => this.remove(id);
    },
  );

  readonly remove = (id: string) => {
    this.#takeAway(this.notifications.filter((its) => its.id === id));
  };

  /** As the user does it, which whoever has shown the notification is told. */
  readonly dismiss = (id: string): boolean => {
    const notification = this.getById(id);
    this.remove(id);
    notification?.onClose?.();

    return notification !== undefined;
  };

  readonly dismissAllOf = (status: NotificationStatus) => {
    const dismissed = this.notificationsOf(status);
    this.#takeAway(dismissed);

    for (const { onClose } of dismissed) {
      onClose?.();
    }
  };

  /** Takes away at once what an origin has shown, or one of its parts: "x" stands for "x:y", too. */
  readonly dismissShownFrom = (origin: string) => {
    const isFrom = (other: string | undefined) =>
      other === origin || Boolean(other?.startsWith(`${origin}:`));

    this.#takeAway(
      this.notifications.filter(({ id }) => isFrom(this.shownFromById.get(id))),
      { isAnimated: false },
    );
    this.#shownOrder.dropLeavingShownFrom(isFrom);
  };

  readonly hover = (status: NotificationStatus) => this.#hold(this.pointedStatuses, status);
  readonly unhover = (status: NotificationStatus) => this.#release(this.pointedStatuses, status);
  readonly focus = (status: NotificationStatus) => this.#hold(this.focusedStatuses, status);
  readonly blur = (status: NotificationStatus) => this.#release(this.focusedStatuses, status);

  readonly expand = action((status: NotificationStatus) => void this.expandedStatuses.add(status));

  readonly collapse = action(
    (status: NotificationStatus) => void this.expandedStatuses.delete(status),
  );

  readonly #takeAway = action(
    (notifications: readonly Notification[], { isAnimated = true } = {}) => {
      for (const notification of notifications) {
        const { id, status } = notification;
        const origin = this.shownFromById.get(id);
        this.#stopTimer(id);
        this.shownFromById.delete(id);
        this.notifications.remove(notification);
        this.#settle(status);

        if (isAnimated) {
          this.#shownOrder.left(notification, origin);
        } else {
          this.#shownOrder.gone(notification);
        }
      }
    },
  );

  readonly #settle = (status: NotificationStatus) => {
    const { length } = this.notificationsOf(status);

    if (length < stackingThreshold) {
      this.expandedStatuses.delete(status);
    }

    if (length === 0) {
      this.pointedStatuses.delete(status);
      this.focusedStatuses.delete(status);
    }
  };

  readonly #isHeld = (status: NotificationStatus) =>
    this.pointedStatuses.has(status) || this.focusedStatuses.has(status);

  readonly #hold = (holders: Set<NotificationStatus>, status: NotificationStatus) => {
    holders.add(status);

    for (const { id } of this.notificationsOf(status)) {
      this.#stopTimer(id);
    }
  };

  readonly #release = (holders: Set<NotificationStatus>, status: NotificationStatus) => {
    if (holders.delete(status) && !this.#isHeld(status)) {
      this.notificationsOf(status).forEach(this.#startTimer);
    }
  };

  readonly #startTimer = ({ id, timeout }: Notification) => {
    this.#stopTimer(id);

    if (timeout) {
      this.autoHideTimers.set(
        id,
        this.#setTimer(() => this.remove(id), timeout),
      );
    }
  };

  readonly #stopTimer = (id: string) => {
    this.autoHideTimers.get(id)?.();
    this.autoHideTimers.delete(id);
  };
}
