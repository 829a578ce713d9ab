/*
 * Turns the kubeconfig of a known cluster into a file for programs: it looks the cluster up, loads
 * and checks the user's config, lets the caller describe the new one, and writes it into a folder
 * shared by the whole run. Each step that fails ends the work with an error result, which carries
 * the underlying error as its cause where there is one. The folder is asked for anew at each
 * write, because it can vanish while the application runs.
 */
import { lstat } from "node:fs/promises";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { isFileNamePart } from "#core/utilities/texts/file-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterDefaultNamespacePreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { loadValidatedConfigFromFileInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { dumpConfigYaml, type ValidatedContext } from "#kube/kubeconfigs/format/contracts.ts";
import { writeFileAtomicallyIfChangedInjectable } from "#storage/file-system/contracts.ts";
import { createTemporaryFolderInjectionToken } from "#storage/temporary-folders/main/contracts.ts";

/** A cleaner of old files may have removed it, and somebody else taken its name. */
const isOurs = async (folder: string) => {
  // lstat does not follow symbolic links, so a link put in the folder's place is no directory
  // here, even if it leads to one. A failed lookup gives undefined, which callers take as not
  // ours.
  const stats = await lstat(folder).catch(() => undefined);

  // Where the platform has no getuid, as on Windows, the owner is compared with itself and only
  // the check for a directory counts.
  return stats?.isDirectory() && stats.uid === (process.getuid?.() ?? stats.uid);
};

/** The folder of all kubeconfigs that this run writes. They may hold the user's credentials. */
export const privateFolderForKubeconfigsInjectable = make(
  "private-folder-for-kubeconfigs",
  (di) => {
    const createTemporaryFolder = di.inject(createTemporaryFolderInjectionToken);
    // Holds the promise and not the path, so that callers who come while the folder is being made
    // wait for the same one.
    let current: Promise<string> | undefined;

    const create = () => createTemporaryFolder("ostrel-kubeconfigs");

    return withTryForResult(async () => {
      current ??= create();
      // A failed creation is swallowed here and leads to a new attempt below. Otherwise one
      // failure would be kept and handed to all later callers.
      const folder = await current.catch(noop);

      if (!folder || !(await isOurs(folder))) {
        current = create();
      }

      return current;
    });
  },
);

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
  const getFolder = di.inject(privateFolderForKubeconfigsInjectable);

  return async (
    {
      clusterId,
      prefix,
      describe,
    }: {
      readonly clusterId: string;
      /** What the file's name begins with. */
      readonly prefix: string;
      /**
       * What it gives is spread over the common fields and wins over them where names are the
       * same, such as "current-context".
       */
      readonly describe: Describe;
    },
    options: { readonly signal?: AbortSignal } = {},
  ): Promise<Result<string, Error>> => {
    const cluster = di.inject(clusterInjectionToken, clusterId).get();

    if (!cluster) {
      return result.error(new Error(`Cannot find cluster with id="${clusterId}"`));
    }

    // The id becomes part of a file name below, so this has to come before the path is joined.
    if (!isFileNamePart(clusterId)) {
      return result.error(new Error(`No file can be named after the cluster "${clusterId}"`));
    }

    const { kubeConfigPath, contextName } = cluster;
    const config = await loadConfig(kubeConfigPath, contextName, options);

    if (!config.isOk) {
      return result.error(new Error("Failed to load kubeconfig", { cause: config.error }));
    }

    // An empty namespace preference is passed on as undefined, so describe does not have to tell
    // the two apart.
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

    const folder = await getFolder();

    if (!folder.isOk) {
      return result.error(new Error("Failed to write kubeconfig", { cause: folder.error }));
    }

    // With the prefix "shell-" and the id "abc" this gives "shell-abc", or "shell-dev-abc" in
    // development. The same prefix and cluster lead to the same file as long as the folder stays,
    // so a later call updates it instead of adding another.
    const path = joinPaths(folder.value, `${prefix}${isDevelopment ? "dev-" : ""}${clusterId}`);
    // Mode 0o600 lets only the owner read and write the file, which may hold credentials.
    const written = await writeFile(path, text.value, { ...options, mode: 0o600 });

    if (!written.isOk) {
      return result.error(new Error("Failed to write kubeconfig", { cause: written.error }));
    }

    logDebug(`Ensured temp kubeconfig "${contextName}" at "${path}"`);

    return result.ok(path);
  };
});
