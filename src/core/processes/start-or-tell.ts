import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  startUnderWayInjectable,
  waitUntilApplicationHasLoadedInjectable,
} from "#core/lifecycle/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

const never = new Promise<never>(() => {});

/**
 * Starts the application. Should that fail before it has loaded, whoever waits for it would wait for ever,
 * so the reason is told. What fails later is only logged. `failure` is for what fails beside the start.
 */
export const startOrTellInjectable = make(
  "start-or-tell",
  (di) =>
    async (tell: (reason: string) => Promise<void>, failure = never) => {
      const logError = di.inject(logErrorInjectionToken);
      let hasLoaded = false;
      void di
        .inject(waitUntilApplicationHasLoadedInjectable)()
        .then(() => {
          hasLoaded = true;
        });

      try {
        await Promise.race([di.inject(startApplicationInjectionToken)(), failure]);
      } catch (error) {
        logError("[APPLICATION]: Starting failed", error);

        if (!hasLoaded) {
          // It may hang, where something beside it has failed.
          di.inject(startUnderWayInjectable).promise = undefined;
          await tell(formatUnknownError(error));
        }
      }
    },
);
