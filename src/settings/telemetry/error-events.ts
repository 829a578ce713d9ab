import { provide } from "#core/container/injectable.ts";
import {
  attributionOfErrorInjectionToken,
  sendErrorTelemetryEventInjectionToken,
  tellTelemetryInjectionToken,
} from "#core/telemetry/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";

export const sendErrorTelemetryEventInjectable = provide(
  sendErrorTelemetryEventInjectionToken,
  (di) => {
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);
    const sentOnce = new Set<string>();

    const findAttribution = async (error: unknown) => {
      const attributions = await Promise.allSettled(
        di.injectMany(attributionOfErrorInjectionToken).map(async (attribute) => attribute(error)),
      );

      return attributions
        .map((outcome) => (outcome.status === "fulfilled" ? outcome.value : undefined))
        .find((attribution) => attribution && Object.keys(attribution).length > 0);
    };

    return async (error, event, { once = false } = {}) => {
      const params = {
        ...event.params,
        errorName: isErrorObject(error) ? error.name : typeof error,
        ...(await findAttribution(error)),
      };
      const key = JSON.stringify([event.name, event.action, params]);

      if (once && sentOnce.has(key)) {
        return;
      }

      if (once) {
        sentOnce.add(key);
      }

      tellTelemetry({ ...event, params });
    };
  },
);
