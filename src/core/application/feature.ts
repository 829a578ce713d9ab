import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import {
  abortGracefulApplicationCloseSignalOnCloseInjectable,
  closeApplicationInjectable,
  gracefulApplicationCloseControllerInjectable,
  gracefulApplicationCloseSignalInjectable,
} from "./close-application.ts";
import { startListeningForAnytimeAfterApplicationIsLoadedInjectable } from "./instants/start-anytime.ts";
import { logFailedFeatureInjectable } from "./log-failed-features.ts";
import {
  loadingOfApplicationInjectable,
  startApplicationInjectable,
  startApplicationPromiseInjectable,
  startUnderWayInjectable,
  waitUntilApplicationHasLoadedInjectable,
} from "./start-application.ts";
import { startOrTellInjectable } from "./start-or-tell.ts";
import { testUtilRunnableInjectable } from "./substitutes.ts";

/** How a process starts and closes. Each side adds what it waits for: see `main/` and `window/`. */
export const applicationFeature = getFeature({
  id: "application",
  register: (di) =>
    di.register(
      loadingOfApplicationInjectable,
      waitUntilApplicationHasLoadedInjectable,
      startApplicationPromiseInjectable,
      startUnderWayInjectable,
      startApplicationInjectable,
      startOrTellInjectable,
      closeApplicationInjectable,
      gracefulApplicationCloseControllerInjectable,
      gracefulApplicationCloseSignalInjectable,
      abortGracefulApplicationCloseSignalOnCloseInjectable,
      startListeningForAnytimeAfterApplicationIsLoadedInjectable,
      logFailedFeatureInjectable,
      testUtilRunnableInjectable,
    ),
  dependencies: [loggerFeature, runManyFeature],
});
