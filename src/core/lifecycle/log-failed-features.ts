import { featureRegistrationFailureInjectionToken } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";

/** Nobody waits for a feature that its flag turns on, so nobody else would hear that it could not. */
export const logFailedFeatureInjectable = getInjectable({
  id: "log-failed-feature",
  injectionToken: featureRegistrationFailureInjectionToken,
  instantiate:
    (di) =>
    ({ feature, error }) =>
      di.inject(logErrorInjectionToken)(
        `[APPLICATION]: Turning on feature "${feature.id}" failed`,
        error,
      ),
});
