import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import {
  type GetTelemetryEvent,
  tellTelemetryInjectionToken,
  type WithResultTelemetry,
  withAsyncResultTelemetryInjectionToken,
  withTelemetryForErrorInjectionToken,
  withTelemetryForInjectionToken,
} from "#core/telemetry/contracts.ts";
import { withDecoratorFor } from "#core/utilities/functions/decorators.ts";

/** Sends the event that is made from an outcome, or an error, and the arguments that led to it. */
export const sendTelemetryForInjectable = getInjectable({
  id: "send-telemetry-for",
  lifecycle: getKeyedSingletonLifecycle<GetTelemetryEvent>(),
  instantiate: (di, getTelemetryEvent) => {
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    return (outcome: unknown, args: readonly unknown[]) => {
      const event = getTelemetryEvent(outcome as never, args as readonly never[]);

      if (event) {
        tellTelemetry(event);
      }
    };
  },
});

export const withTelemetryForInjectable = provide(
  withTelemetryForInjectionToken,
  (di) =>
    async ({ getTelemetryEvent }) =>
      withDecoratorFor({ tapAfter: di.inject(sendTelemetryForInjectable, getTelemetryEvent) }),
);

export const withTelemetryForErrorInjectable = provide(
  withTelemetryForErrorInjectionToken,
  (di) =>
    async ({ getTelemetryEvent }) =>
      withDecoratorFor({ tapCatch: di.inject(sendTelemetryForInjectable, getTelemetryEvent) }),
);

export const withAsyncResultTelemetryInjectable = provide(
  withAsyncResultTelemetryInjectionToken,
  async (di) => {
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    const withResultTelemetry: WithResultTelemetry =
      ({ name, action, userInteraction }) =>
      (toBeDecorated) =>
      async (...args) => {
        const outcome = await toBeDecorated(...args);
        tellTelemetry({
          name: name || "app",
          action: `${action}-${outcome.isOk ? "success" : "error"}`,
          userInteraction,
        });

        return outcome;
      };

    return withResultTelemetry;
  },
);
