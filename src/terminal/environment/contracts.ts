import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";

/** Gives the environment in which programs reach a cluster. Only in main. */
export const computeClusterShellEnvInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<EnvironmentVariables>
>("compute-cluster-shell-env");

/** The same for windows. */
export const requestClusterShellEnvInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Promise<EnvironmentVariables>
>("request-cluster-shell-env");

export const clusterShellEnvChannel = getRequestChannel<string, EnvironmentVariables>(
  "cluster-shell-env",
);
