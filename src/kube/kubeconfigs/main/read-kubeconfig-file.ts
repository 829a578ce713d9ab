import { type ObservableMap, runInAction } from "mobx";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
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

/** Brings the contexts of a file up to date. A file that is of no use now keeps those that it had. */
export const readKubeconfigFileInjectable = make("read-kubeconfig-file", (di) => {
  const readFile = di.inject(readFileAtomicallyInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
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
  }): Promise<void> => {
    if (stats && stats.size > maxAllowedFileReadSize) {
      logWarning(
        `[KUBECONFIG-SYNC]: skipped ${filePath}, which is larger than ${maxAllowedFileReadSize} bytes`,
      );

      return;
    }

    const text = await readFile(filePath, { signal });

    if (signal.aborted) {
      return;
    }

    const read = text.isOk ? readKubeconfig(text.value) : text;

    if (!read.isOk) {
      logWarning(`[KUBECONFIG-SYNC]: could not read ${filePath}: ${read.error.message}`);

      return;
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
  };
});
