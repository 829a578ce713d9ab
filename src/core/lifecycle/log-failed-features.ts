import { featureRegistrationFailureInjectionToken } from "#core/container/features/feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";

/** Nobody waits for a feature that its flag turns on, so nobody else would hear that it could not. */
export const logFailedFeatureInjectable = getInjectable2({
  id: "log-failed-feature",
  injectionToken: featureRegistrationFailureInjectionToken,
  consumptions: [logErrorInjectionToken],
  instantiate: (di) => {
    const getLogError = di.inject(logErrorInjectionToken);

    return () =>
      ({ feature, error }) =>
        getLogError()(`[APPLICATION]: Turning on feature "${feature.id}" failed`, error);
  },
});
