/*
 * Provides a disposer under a token and, once the application closes, calls whatever that token
 * then gives.
 */
import { onClosingOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { eventsUpdaterCleanupInjectionToken } from "./contracts.ts";

export const eventsUpdaterCleanupInjectable = provide(eventsUpdaterCleanupInjectionToken, () =>
  disposer(),
);

export const cleanupEventsUpdatingOnCloseInjectable = getInjectable({
  id: "cleanup-events-updating-on-close",
  injectionToken: onClosingOfApplicationInjectionToken,
  // Injected within run, so the disposer is looked up at closing and not when this is
  // instantiated.
  instantiate: (di) => ({ run: () => di.inject(eventsUpdaterCleanupInjectionToken)() }),
});
