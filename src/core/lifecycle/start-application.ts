/*
 * Starts the application by running three phases in turn, each of which has to succeed before the
 * next begins. The promise of the whole run is kept where repeated calls find it and where closing
 * can wait for it.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  onLoadOfApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { loadingOfApplicationInjectable, startUnderWayInjectable } from "./contracts.ts";

/** Instantiating it starts the application. */
export const startApplicationPromiseInjectable = make(
  "start-application-promise",
  async (di): Promise<void> => {
    const runMany = di.inject(runManyInjectionToken);
    const runBeforeLoading = runMany(beforeApplicationIsLoadingInjectionToken);
    const runOnLoad = runMany(onLoadOfApplicationInjectionToken);
    const runAfterLoading = runMany(afterApplicationIsLoadedInjectionToken);

    await runBeforeLoading();
    await runOnLoad();
    // Reached only if both phases before succeeded. After a failure, whoever waits for the loading
    // keeps waiting.
    di.inject(loadingOfApplicationInjectable).markAsLoaded();
    await runAfterLoading();
  },
);

export const startApplicationInjectable = getInjectable({
  id: "start-application",
  injectionToken: startApplicationInjectionToken,
  instantiate: (di) => () => {
    const underWay = di.inject(startUnderWayInjectable);
    // Stored before this function returns, so a close called right after sees it. A promise that
    // is already there is handed out again, even a rejected one.
    underWay.promise ??= di.inject(startApplicationPromiseInjectable);

    return underWay.promise;
  },
});
