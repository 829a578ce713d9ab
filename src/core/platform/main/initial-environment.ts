import { getInjectable } from "#core/container/injectable.ts";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import type { EnvironmentVariables } from "../contracts.ts";
import { initialEnvironmentInjectionToken } from "../environment-variables.ts";

export const initialEnvironmentInjectable = getInjectable({
  id: "initial-environment",
  injectionToken: initialEnvironmentInjectionToken,
  causesSideEffects: true,
  instantiate: () => ({ ...process.env }) as EnvironmentVariables,
});

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(initialEnvironmentInjectable, () => ({}))],
});
