import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";

/** Gives the environment in which programs reach a cluster. Only in main. */
export const computeClusterShellEnvInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<EnvironmentVariables>
>({ id: "compute-cluster-shell-env", cardinality: "one" })();

/** The same for windows. */
export const requestClusterShellEnvInjectionToken = getInjectionToken2<
  () => (clusterId: string) => Promise<EnvironmentVariables>
>({ id: "request-cluster-shell-env", cardinality: "one" })();

export const clusterShellEnvChannel = getRequestChannel<string, EnvironmentVariables>(
  "cluster-shell-env",
);
