import { onReactionError } from "mobx";
import {
  beforeApplicationIsLoadingInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { tellOfFailureInjectionToken } from "../contracts.ts";

const uncaughtError = {
  id: "uncaught-error",
  whatFailed: (owner: string) => `An error in ${owner} was not caught.`,
};

const failures = {
  "uncaught-error": uncaughtError,
  "reaction-error": uncaughtError,
  "unhandled-rejection": {
    id: "unhandled-rejection",
    whatFailed: (owner: string) => `A promise in ${owner} was rejected, and nothing handled it.`,
  },
};

/** Tells the makers of the application and the user, as far as there is something in place to tell them. */
export const tellOfUncaughtErrorInjectable = make("tell-of-uncaught-error", (di) => {
  // A sending that fails must not be heard of as another uncaught error, which would be sent in turn.
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

  return (kind: keyof typeof failures, error: unknown) => {
    for (const send of di.injectMany(sendErrorTelemetryEventInjectionToken)) {
      withOrphanPromiseFor("send-uncaught-error")(send)(
        error,
        { name: "renderer", action: kind, userInteraction: false },
        { once: true },
      );
    }

    for (const tell of di.injectMany(tellOfFailureInjectionToken)) {
      tell(error, failures[kind]);
    }
  };
});

/** Logs and tells what nothing else caught in this window. */
export const hearingOfUncaughtErrors = getTemporalStartableStoppable({
  id: "hearing-of-uncaught-errors",
  getStartAndGetStopper: (di) => {
    const logError = di.inject(logErrorInjectionToken);
    const tell = di.inject(tellOfUncaughtErrorInjectable);

    return () => {
      keepLongStacks();

      addEventListener("error", ({ error, message }) => {
        // Nothing has failed: the browser puts off to the next frame what it has no time for.
        if (message.startsWith("ResizeObserver loop")) {
          return;
        }

        logError("Uncaught error in renderer process", error ?? message);
        tell("uncaught-error", error);
      });

      addEventListener("unhandledrejection", ({ reason }) => {
        logError("Unhandled promise rejection in renderer process", reason);
        tell("unhandled-rejection", reason);
      });

      return onReactionError((error) => {
        logError("Uncaught error in a MobX reaction in renderer process", error);
        tell("reaction-error", error);
      });
    };
  },
  whenToStart: beforeApplicationIsLoadingInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});

/** The usual ten calls often end within a library, before the code that made the mistake. */
const keepLongStacks = () => {
  const engine = Error as { stackTraceLimit?: number };
  engine.stackTraceLimit = Math.max(engine.stackTraceLimit ?? 0, 50);
};
