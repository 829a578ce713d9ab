/*
 * Takes addresses from the system and holds them back until the application has loaded. The
 * listener is attached before Electron is ready, and what it receives waits on one shared promise
 * that a step after loading resolves. Another step after loading makes the application the
 * system's client for the ostrel scheme.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  beforeElectronIsReadyInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  onOpenUrlInjectable,
  setAsDefaultProtocolClientInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { routeAddressInjectable } from "./route-address.ts";

/**
 * Resolved once and not replaced, so an address that comes after loading passes without a real
 * wait.
 */
export const loadingOfRoutesInjectable = make("loading-of-routes", () =>
  Promise.withResolvers<void>(),
);

/** Listens before anything can hand an address over. */
export const openingOfAddresses = getTemporalStartableStoppable({
  id: "opening-of-addresses",
  getStartAndGetStopper: (di) => () =>
    di.inject(onOpenUrlInjectable)(async (address) => {
      // Early addresses wait on the same promise, so they go on in the order in which they came.
      await di.inject(loadingOfRoutesInjectable).promise;
      di.inject(routeAddressInjectable)(address);
    }),
  whenToStart: beforeElectronIsReadyInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});

/** By now features have added their routes. */
export const startRoutingInjectable = getInjectable({
  id: "start-routing",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({ run: di.inject(loadingOfRoutesInjectable).resolve }),
});

export const becomeProtocolClientInjectable = getInjectable({
  id: "become-protocol-client",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
    const becomeClient = di.inject(setAsDefaultProtocolClientInjectable);

    return { run: withOrphanPromiseFor("become-protocol-client")(() => becomeClient("ostrel")) };
  },
});
