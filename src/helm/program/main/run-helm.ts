/*
 * Runs the helm binary that is shipped with the application and resolves with its output. For a
 * run on a cluster, the kubeconfig file is ensured first and passed as an option. Arguments, a
 * cleaned environment and the input then go to the executor, and a failure comes back as an error
 * in helm's own words.
 */
import { dirname } from "node:path";
import { pickBy } from "es-toolkit";
import { pathToBundledBinaryInjectionToken } from "#core/application-paths/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { getTypedSpecifier } from "#core/container/injection-token.ts";
import {
  environmentVariablesInjectionToken,
  getPlatformSpecificBinaryNameInjectable,
} from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  type ExecFileError,
  execFileSecureInjectionToken,
  getCheckOfShippedProgram,
} from "#storage/child-processes/contracts.ts";
import {
  helmBinaryChecksumInjectionToken,
  runHelmInjectionToken,
  toArgument,
} from "./contracts.ts";
import { getErrorOfHelm } from "./error-of-helm.ts";

const helmBinaryKind = getTypedSpecifier<void>()("helm");

export const helmIntegrityCheckInjectable = getCheckOfShippedProgram(
  helmBinaryKind,
  helmBinaryChecksumInjectionToken,
);

export const runHelmInjectable = provide(runHelmInjectionToken, (di) => {
  const execHelm = di.inject(execFileSecureInjectionToken)(helmBinaryKind);
  const filePath = di.inject(
    pathToBundledBinaryInjectionToken,
    di.inject(getPlatformSpecificBinaryNameInjectable)("helm"),
  );
  const environment = di.inject(environmentVariablesInjectionToken);

  const getKubeconfigArguments = async (clusterId: string, signal: AbortSignal) => [
    "--kubeconfig",
    unwrapResult(await di.inject(ensureKubeconfigFileInjectionToken, clusterId)({ signal })),
  ];

  // Without a signal from the caller, one that never aborts is used. Without a cluster, no
  // kubeconfig option is added.
  return async ({ args, clusterId, namespace, input, signal = new AbortController().signal }) => {
    const ofCluster = clusterId ? await getKubeconfigArguments(clusterId, signal) : [];
    const env = {
      // By these the user's own environment would lead helm to another cluster.
      ...pickBy(environment.get(), (_, name) => !String(name).startsWith("HELM_KUBE")),
      // The lists and details of releases are made of what is kept there.
      HELM_DRIVER: "secret",
    };

    // The await matters: without it a rejection would pass by this catch.
    try {
      return await execHelm({
        filePath,
        args: [...args, ...(namespace ? ["--namespace", toArgument(namespace)] : []), ...ofCluster],
        // A folder where none can be taken for "<repository>/<chart>".
        options: { cwd: dirname(filePath), signal, env },
        input,
      });
    } catch (error) {
      // An abort is passed on unchanged, so that callers can tell it from a failure of helm.
      throw signal.aborted ? error : new Error(getErrorOfHelm(error as ExecFileError));
    }
  };
});
