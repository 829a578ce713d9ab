import { action, observable } from "mobx";
import type { Notification, NotificationStatus } from "./notification.ts";

type Leaving = {
  readonly notification: Notification;
  readonly sequence: number;
  readonly origin: string | undefined;
};

/** Knows in which order notifications were shown, also of those that are just being faded out. */
export const createShownOrder = () => {
  const sequences = new Map<string, number>();
  const leaving = observable.array<Leaving>([], { deep: false });
  let last = 0;

  const drop = action((matches: (entry: Leaving) => boolean) =>
    leaving.replace(leaving.filter((entry) => !matches(entry))),
  );

  return {
    shown: (id: string) => {
      last += 1;
      sequences.set(id, last);
    },
    sequenceOf: (id: string) => sequences.get(id) ?? 0,
    left: action((notification: Notification, origin: string | undefined) => {
      leaving.push({ notification, origin, sequence: sequences.get(notification.id) ?? 0 });
    }),
    gone: (notification: Notification) => drop((entry) => entry.notification === notification),
    dropLeavingShownFrom: (isFrom: (origin: string | undefined) => boolean) =>
      drop(({ origin }) => isFrom(origin)),
    leavingOf: (status: NotificationStatus) =>
      leaving.filter(({ notification }) => notification.status === status),
  };
};

export type ShownOrder = ReturnType<typeof createShownOrder>;
