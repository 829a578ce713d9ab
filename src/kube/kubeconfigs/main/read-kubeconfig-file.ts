import { type ObservableMap, runInAction } from "mobx";
import {
  getBasenameOfPathInjectionToken,
  getPredictableIdInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { readKubeconfig, splitKubeconfig } from "#kube/kubeconfigs/format/contracts.ts";
import {
  type FileStats,
  readFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import type { LocalKubeconfigContext } from "../contracts.ts";

/** The contexts of one file, by their ids. */
export type ContextsOfFile = ObservableMap<string, LocalKubeconfigContext>;

/** Users also keep other things beside their kubeconfigs. */
const looksLikeKubeconfig = (name: string, text = "") =>
  name === "config" || /^(?:clusters|contexts|current-context|users)\s*:/m.test(text);

/**
 * Brings the contexts of a file up to date. A file that is of no use now keeps those that it had. Gives the reason why a
 * kubeconfig can't be read.
 */
export const readKubeconfigFileInjectable = make("read-kubeconfig-file", (di) => {
  const readFile = di.inject(readFileAtomicallyInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const getBasename = di.inject(getBasenameOfPathInjectionToken);
  const getPredictableId = di.inject(getPredictableIdInjectionToken);

  return async ({
    filePath,
    source,
    stats,
    maxAllowedFileReadSize,
    signal,
  }: {
    readonly filePath: string;
    readonly source: ContextsOfFile;
    readonly stats: FileStats | undefined;
    readonly maxAllowedFileReadSize: number;
    readonly signal: AbortSignal;
  }): Promise<string | undefined> => {
    const refuse = (reason: string, text?: string) => {
      logWarning(`[KUBECONFIG-SYNC]: could not read ${filePath}: ${reason}`);

      return looksLikeKubeconfig(getBasename(filePath), text) ? reason : undefined;
    };

    if (stats && stats.size > maxAllowedFileReadSize) {
      return refuse(`It is larger than ${maxAllowedFileReadSize} bytes`);
    }

    const text = await readFile(filePath, { signal });

    if (signal.aborted) {
      return undefined;
    }

    const read = text.isOk ? readKubeconfig(text.value) : text;

    if (!read.isOk) {
      return refuse(formatUnknownError(read.error), text.isOk ? text.value : undefined);
    }

    const contexts = splitKubeconfig(read.value.config);

    for (const { contextName, validation } of contexts) {
      if (!validation.isOk) {
        logWarning(
          `[KUBECONFIG-SYNC]: could not read the context "${contextName}" of ${filePath}: ${formatUnknownError(validation.error)}`,
        );
      }
    }

    runInAction(() =>
      source.replace(
        contexts
          .filter(({ validation }) => validation.isOk)
          .map(({ contextName }) => {
            const id = getPredictableId(filePath, contextName);

            return [id, { id, name: contextName, contextName, kubeConfigPath: filePath }];
          }),
      ),
    );

    return undefined;
  };
});
