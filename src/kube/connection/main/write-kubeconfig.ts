import { lstat } from "node:fs/promises";
import { memoize } from "es-toolkit";
import { directoryForTemporaryFilesInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isFileNamePart } from "#core/utilities/texts/file-names.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterDefaultNamespacePreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { loadValidatedConfigFromFileInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { dumpConfigYaml, type ValidatedContext } from "#kube/kubeconfigs/format/contracts.ts";
import {
  removeFileIfExistsInjectionToken,
  writeFileAtomicallyIfChangedInjectable,
} from "#storage/file-system/contracts.ts";

/** Others may have put something there: on Linux, all users share the folder. */
const isOurs = async (path: string) => {
  const stats = await lstat(path).catch(() => undefined);

  return !stats || (stats.isFile() && stats.uid === (process.getuid?.() ?? stats.uid));
};

/** What the user has for a cluster, and how the kubeconfig for programs is made of it. */
type Describe = (options: {
  readonly config: ValidatedContext;
  /** Where the user's kubeconfig lies. */
  readonly filePath: string;
  /** The one that the user has chosen. */
  readonly namespace: string | undefined;
}) => object;

/** Writes a kubeconfig of one cluster for programs, and gives its path. It is there until the application closes. */
export const writeKubeconfigInjectable = make("write-kubeconfig-for-programs", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const isDevelopment = di.inject(isDevelopmentInjectionToken);
  const loadConfig = di.inject(loadValidatedConfigFromFileInjectionToken);
  const writeFile = di.inject(writeFileAtomicallyIfChangedInjectable);
  const logDebug = di.inject(logDebugInjectionToken);
  const removeFile = di.inject(removeFileIfExistsInjectionToken);
  const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

  const removeOnClose = memoize((path: string) =>
    involveInGracefulClose(`remove-kubeconfig(${path})`, () => removeFile(path)),
  );

  return async (
    {
      clusterId,
      prefix,
      describe,
    }: {
      readonly clusterId: string;
      /** What the file's name begins with. */
      readonly prefix: string;
      readonly describe: Describe;
    },
    options: { readonly signal?: AbortSignal } = {},
  ): Promise<Result<string, Error>> => {
    const cluster = di.inject(clusterInjectionToken, clusterId).get();

    if (!cluster) {
      return result.error(new Error(`Cannot find cluster with id="${clusterId}"`));
    }

    if (!isFileNamePart(clusterId)) {
      return result.error(new Error(`No file can be named after the cluster "${clusterId}"`));
    }

    const { kubeConfigPath, contextName } = cluster;
    const config = await loadConfig(kubeConfigPath, contextName, options);

    if (!config.isOk) {
      return result.error(new Error("Failed to load kubeconfig", { cause: config.error }));
    }

    const text = dumpConfigYaml({
      apiVersion: "v1",
      kind: "Config",
      "current-context": contextName,
      ...describe({
        config: config.value,
        filePath: kubeConfigPath,
        namespace:
          di.inject(clusterDefaultNamespacePreferenceInjectionToken, clusterId).get() || undefined,
      }),
    });

    if (!text.isOk) {
      return result.error(new Error("Failed to write kubeconfig", { cause: text.error }));
    }

    const path = joinPaths(
      await di.inject(directoryForTemporaryFilesInjectionToken),
      `${prefix}${isDevelopment ? "dev-" : ""}${clusterId}`,
    );

    if (!(await isOurs(path))) {
      return result.error(
        new Error("Failed to write kubeconfig", {
          cause: new Error(`"${path}" belongs to somebody else`),
        }),
      );
    }

    removeOnClose(path);
    const written = await writeFile(path, text.value, { ...options, mode: 0o600 });

    if (!written.isOk) {
      return result.error(new Error("Failed to write kubeconfig", { cause: written.error }));
    }

    logDebug(`Ensured temp kubeconfig "${contextName}" at "${path}"`);

    return result.ok(path);
  };
});
