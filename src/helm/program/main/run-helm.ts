import { pickBy } from "es-toolkit";
import { pathToBundledBinaryInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getTypedSpecifier } from "#core/container/injection-token.ts";
import {
  environmentVariablesInjectionToken,
  getPlatformSpecificBinaryNameInjectable,
} from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { helmBinaryChecksumInjectionToken } from "#kube/helm/contracts.ts";
import {
  type ExecFileError,
  execFileSecureInjectionToken,
  getCheckOfShippedProgram,
} from "#storage/child-processes/contracts.ts";
import { runHelmInjectionToken, toArgument } from "./contracts.ts";

const helmBinaryKind = getTypedSpecifier<void>()("helm");

export const helmIntegrityCheckInjectable = getCheckOfShippedProgram(
  helmBinaryKind,
  helmBinaryChecksumInjectionToken,
);

/** "WARNING: …\nError: release: not found" */
const getMessage = ({ stderr, message }: ExecFileError) =>
  (stderr ? stderr.replace(/^.*?^Error: /ms, "") : message).trim();

export const runHelmInjectable = getInjectable({
  id: "run-helm",
  injectionToken: runHelmInjectionToken,
  instantiate: (di) => {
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

    return async ({ args, clusterId, namespace, input, signal = new AbortController().signal }) => {
      const ofCluster = clusterId ? await getKubeconfigArguments(clusterId, signal) : [];
      // By these the user's own environment would lead helm to another cluster.
      const env = pickBy(environment.get(), (_, name) => !String(name).startsWith("HELM_KUBE"));

      try {
        return await execHelm({
          filePath,
          args: [
            ...args,
            ...(namespace ? ["--namespace", toArgument(namespace)] : []),
            ...ofCluster,
          ],
          options: { signal, env },
          input,
        });
      } catch (error) {
        throw signal.aborted ? error : new Error(getMessage(error as ExecFileError));
      }
    };
  },
});
