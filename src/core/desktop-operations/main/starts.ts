import { getInjectable, make } from "#core/container/injectable.ts";
import { createEvents } from "#desktop/events.ts";
import type { Start } from "#desktop/main/system/single-instance.ts";
import { onOpenUrlInjectable, onSecondApplicationInstanceInjectable } from "./contracts.ts";
import { implement } from "./implement.ts";

/** Tells of those starts of the application that found this one running. */
export const laterStartsInjectable = make("later-starts", () =>
  createEvents<{ readonly start: Start }>(),
);

export const onSecondApplicationInstance = getInjectable({
  id: "on-second-application-instance",
  injectionToken: onSecondApplicationInstanceInjectable,
  instantiate: (di) => (listener) => di.inject(laterStartsInjectable).on("start", listener),
});

/** The system starts the application with an address as its argument, also while it runs. */
export const isAddress = (argument: string) => /^[a-z][a-z\d+.-]*:\/\//i.test(argument);

export const onOpenUrl = implement(onOpenUrlInjectable, (di) => (listener) => {
  process.argv.slice(2).filter(isAddress).forEach(listener);

  return di
    .inject(laterStartsInjectable)
    .on("start", (start) => start.arguments.filter(isAddress).forEach(listener));
});
