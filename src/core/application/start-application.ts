/*
 * Takes a process through its start. The first call of the start function instantiates a promise
 * that runs the runnables of three tokens, one phase after the other, and resolves `loaded`
 * between the second and the third. `startUnderWayInjectable` holds that promise, so later calls
 * get the same one.
 */
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  onLoadOfApplicationInjectionToken,
  startApplicationInjectionToken,
} from "./contracts.ts";

export const loadingOfApplicationInjectable = getInjectable2({
  id: "loading-of-application",
  instantiate: () => () => {
    const { promise: loaded, resolve: markAsLoaded } = Promise.withResolvers<void>();

    return { loaded, markAsLoaded };
  },
});

export const waitUntilApplicationHasLoadedInjectable = getInjectable2({
  id: "wait-until-application-has-loaded",
  instantiate: (di) => () => {
    const { loaded } = di.inject(loadingOfApplicationInjectable)();

    return () => loaded;
  },
});

/** Instantiating it starts the application. */
export const startApplicationPromiseInjectable = getInjectable({
  id: "start-application-promise",
  instantiate: async (di): Promise<void> => {
    const runMany = di.inject(runManyInjectionToken);
    const runBeforeLoading = runMany(beforeApplicationIsLoadingInjectionToken);
    const runOnLoad = runMany(onLoadOfApplicationInjectionToken);
    const runAfterLoading = runMany(afterApplicationIsLoadedInjectionToken);

    await runBeforeLoading();
    await runOnLoad();
    // This comes before the third phase, so whoever awaits `loaded` does not wait for that phase.
    // When one of the first two rejects, this line is not reached, and `loaded` stays pending
    // rather than rejecting.
    di.inject(loadingOfApplicationInjectable).markAsLoaded();
    await runAfterLoading();
  },
});

/** What closing waits for: nothing without a start, nor after one that was given up. */
export const startUnderWayInjectable = getInjectable({
  id: "start-under-way",
  instantiate: (): { promise: Promise<void> | undefined } => ({ promise: undefined }),
});

export const startApplicationInjectable = getInjectable({
  id: "start-application",
  injectionToken: startApplicationInjectionToken,
  instantiate: (di) => () => {
    const underWay = di.inject(startUnderWayInjectable);
    // A promise that has rejected is kept, too: the start promise is asked for again only after
    // `promise` has been set back to undefined.
    underWay.promise ??= di.inject(startApplicationPromiseInjectable);

    return underWay.promise;
  },
});
