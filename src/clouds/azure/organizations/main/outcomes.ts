import type { Di } from "#core/container/di.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { result } from "#core/utilities/results/result.ts";

/** Ends an operation, and tells telemetry how. */
export const getOutcomes = (
  di: Di,
  name: string,
  params: Readonly<Record<string, string>> = {},
) => {
  const tell = di.inject(tellTelemetryInjectionToken);

  return {
    succeed: (action = "success") => {
      tell({ name, action, userInteraction: true, params });

      return result.ok();
    },
    fail: (error: string, message = error) => {
      tell({ name, action: "error", userInteraction: true, params: { ...params, error } });

      return result.error(new Error(message));
    },
  };
};
