import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

/** The path of the shell that the user works with: the one he has set, or his own. */
export const userShellInjectionToken = getInjectionToken2<() => IComputedValue<string>>({
  id: "user-shell",
  cardinality: "one",
})();

/** What the user has set to start it with. */
export const userShellArgsInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly string[]>
>({ id: "user-shell-args", cardinality: "one" })();

/** Gives the environment that a shell has after a login, or nothing where there are no logins. Only in main. */
export const computeShellEnvironmentInjectable = getInjectionToken2<
  () => (shellPath: string) => Promise<Result<EnvironmentVariables | undefined, string>>
>({ id: "compute-shell-environment", cardinality: "one" })();

/** Resolves once main has the environment of the user's login shell, or it is clear that it won't get it. */
export const waitForShellEnvironmentInjectionToken = getInjectionToken2<() => () => Promise<void>>({
  id: "wait-for-shell-environment",
  cardinality: "one",
})();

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
