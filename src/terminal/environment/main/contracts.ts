import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";

/**
 * Gives what a shell for a cluster has besides its kubeconfig, with the given folders before all others of
 * its PATH. After the first time it answers at once, and asks the login shell for the next time.
 */
export const getClusterShellBaseEnvInjectionToken = getInjectionToken2<
  (clusterId: string) => (firstFolders: readonly string[]) => Promise<EnvironmentVariables>
>({ id: "get-cluster-shell-base-env", cardinality: "one" })();

/**
 * Writes the kubeconfig of one shell, and gives its path. Each shell has its own: there the user chooses a namespace,
 * which is neither that of other shells nor taken back by us.
 */
export const writeKubeconfigOfShellInjectionToken = getInjectionToken2<
  (clusterId: string) => () => Promise<string>
>({ id: "write-kubeconfig-of-shell", cardinality: "one" })();
