/*
 * Takes the environment of the process as the beginning of the observable variables.
 */
import { getInjectable } from "#core/container/injectable.ts";
import type { EnvironmentVariables } from "../contracts.ts";
import { initialEnvironmentInjectionToken } from "../environment-variables.ts";

export const initialEnvironmentInjectable = getInjectable({
  id: "initial-environment",
  injectionToken: initialEnvironmentInjectionToken,
  causesSideEffects: true,
  // A copy, so variables set on the process later don't come through.
  instantiate: () => ({ ...process.env }) as EnvironmentVariables,
});
