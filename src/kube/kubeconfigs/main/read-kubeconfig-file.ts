/*
 * Turns one kubeconfig file into entries of a context map that the caller owns, and returns what
 * in the file can't be used. The text is read, parsed and split by context; the usable contexts
 * replace the whole content of the map in one step, and the others become entries with a reason.
 * Every early return leaves the map untouched. The caller's signal decides whether a finished
 * reading may still change anything.
 */
import { partition } from "es-toolkit";
import { type ObservableMap, runInAction } from "mobx";
import {
  getBasenameOfPathInjectionToken,
  getPredictableIdInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  type Kubeconfig,
  type KubeconfigContext,
  readKubeconfig,
  splitKubeconfig,
} from "#kube/kubeconfigs/format/contracts.ts";
import {
  type FileStats,
  readFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import type { LocalKubeconfigContext, UnreadableKubeconfig } from "../contracts.ts";

/** The contexts of one file, by their ids. */
export type ContextsOfFile = ObservableMap<string, LocalKubeconfigContext>;

/** Users also keep other things beside their kubeconfigs. */
const looksLikeKubeconfig = (name: string, text = "") =>
  name === "config" || /^(?:clusters|contexts|current-context|users)\s*:/m.test(text);

/** What a context names has to stand in the same file. Kubectl may be told of several that belong together. */
const findGap = ({ clusters }: Kubeconfig, { context }: KubeconfigContext): string => {
  // The cluster is looked up first, so a context that lacks both is told of its cluster. Once the
  // cluster is found, the user is named as the gap without a look at the users: only contexts
  // whose validation failed come here.
  const [kind, name] = clusters.some((one) => one.name === context.cluster)
    ? ["user", context.user]
    : ["cluster", context.cluster];

  // With a cluster "dev" that isn't listed this gives: Its cluster "dev" is not in this file. An
  // empty or absent name gives: It names no cluster.
  return name ? `Its ${kind} "${name}" is not in this file` : `It names no ${kind}`;
};

/**
 * Brings the contexts of a file up to date. A file that is of no use now keeps those that it had. Gives what of it can't
 * be read.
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
  }): Promise<readonly UnreadableKubeconfig[]> => {
    // The log hears of each refusal, but the caller only of files that look like kubeconfigs.
    // Without a text, as for a file that is too large, only the name "config" counts.
    const refuse = (reason: string, text?: string) => {
      logWarning(`[KUBECONFIG-SYNC]: could not read ${filePath}: ${reason}`);

      return looksLikeKubeconfig(getBasename(filePath), text) ? [{ filePath, reason }] : [];
    };

    // Judged before the reading, so that a huge file is never loaded. Without stats the size is
    // unknown and the file is read whatever its size.
    if (stats && stats.size > maxAllowedFileReadSize) {
      return refuse(`It is larger than ${maxAllowedFileReadSize} bytes`);
    }

    const text = await readFile(filePath, { signal });

    // Has to come before the result is looked at: a reading that was called off must neither be
    // reported as a failure nor replace what a newer one has put into the map.
    if (signal.aborted) {
      return [];
    }

    const read = text.isOk ? readKubeconfig(text.value) : text;

    if (!read.isOk) {
      return refuse(formatUnknownError(read.error), text.isOk ? text.value : undefined);
    }

    const { config, problems } = read.value;
    const [usable, useless] = partition(
      splitKubeconfig(config),
      ({ validation }) => validation.isOk,
    );

    // Contexts that have left the file vanish from the map, and observers see the old set or the
    // new one, nothing between. The id comes from path and name, so a context keeps it from one
    // reading to the next.
    runInAction(() =>
      source.replace(
        usable.map(({ contextName }) => {
          const id = getPredictableId(filePath, contextName);

          return [id, { id, name: contextName, contextName, kubeConfigPath: filePath }];
        }),
      ),
    );

    const names = new Set(useless.map(({ contextName }) => contextName));

    // Problems of other lists than "contexts" are left out. One whose entry has no name is given
    // without the key contextName.
    return [
      ...config.contexts
        .filter(({ name }) => names.has(name))
        .map((context) => ({
          filePath,
          contextName: context.name,
          reason: findGap(config, context),
        })),
      ...problems
        .filter(({ listName }) => listName === "contexts")
        .map(({ entryName, reason }) => ({
          filePath,
          ...(entryName !== undefined && { contextName: entryName }),
          reason,
        })),
    ];
  };
});
