/*
 * Settles which kubectl the shells for a cluster use, and writes the init files that put its
 * folder on their PATH. The path of the kubectl also determines the folder of these files, so it
 * has to be known before anything is written. Failed writes travel as results to the second
 * injectable, which throws them on with their cause.
 */
import { dirname } from "node:path";
import {
  directoryForBundledBinariesInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import { getPredictableIdInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  getClusterKubectlBinaryPathInjectionToken,
  pathToBundledKubectlBinaryInjectionToken,
} from "#kube/kubectl/contracts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";
import { getBashInitFile, getZshInitFile } from "./init-files.ts";

/** The kubectl that fits a cluster, and the folder with what makes shells find it. */
export type EnsuredKubectl = {
  readonly pathToKubectl: string;
  readonly directoryForInitScripts: string;
};

export const writeShellInitFilesInjectable = make("write-shell-init-files", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const writeFile = di.inject(writeFileAtomicallyInjectionToken);
  const programsFolder = di.inject(directoryForBundledBinariesInjectionToken);

  return async ({
    directoryForInitScripts,
    pathToKubectl,
  }: EnsuredKubectl): Promise<Result<undefined, Error>> => {
    // A PATH holds folders, not programs, so /tools/kubectl is passed on for
    // /tools/kubectl/kubectl.
    const folders = { kubectlFolder: dirname(pathToKubectl), programsFolder };
    const files = [
      ["bash", ".bash_set_path", getBashInitFile(folders)],
      ["zsh", ".zlogin", getZshInitFile(folders)],
    ] as const;

    // Written one after the other: if the file for bash fails, the one for zsh is not tried.
    for (const [shell, name, content] of files) {
      const path = joinPaths(directoryForInitScripts, name);
      const written = await writeFile(path, content, { mode: 0o644 });

      if (!written.isOk) {
        const message = `Failed to write ${shell} init script to "${path}"`;

        return result.error(new Error(message, { cause: written.error }));
      }
    }

    return result.ok();
  };
});

/** In milliseconds. The one that fits best may have to be downloaded, which goes on for the next shell. */
const longestWait = 1_000;

/** Finds the kubectl for a cluster, or takes the one at hand, and lets shells find it, too. */
export const ensureShellKubectlInjectable = make("ensure-shell-kubectl", (di) => {
  const writeInitFiles = di.inject(writeShellInitFilesInjectable);

  return async (clusterId: string): Promise<EnsuredKubectl> => {
    try {
      const getPath = di.inject(getClusterKubectlBinaryPathInjectionToken);
      // If the fitting path comes after 400 ms, it wins; if it takes 3 s, the bundled one is taken
      // after 1 s. The race doesn't cancel the loser, so the search goes on.
      const pathToKubectl = await Promise.race([
        getPath(clusterId),
        di
          .inject(delayInjectionToken)(longestWait)
          .then(() => di.inject(pathToBundledKubectlBinaryInjectionToken)),
      ]);
      const userData = await di.inject(directoryForUserDataInjectionToken);
      // The id is made from the path alone, so clusters with the same kubectl share a folder,
      // while another kubectl gets its own instead of overwriting files that name a different
      // PATH.
      const directoryForInitScripts = di.inject(joinPathsInjectionToken)(
        userData,
        "shell-init-files",
        di.inject(getPredictableIdInjectionToken)(pathToKubectl),
      );
      const ensured = { pathToKubectl, directoryForInitScripts };
      // The writer returns its errors instead of throwing them, so without unwrapping, a shell
      // could start with its init files missing and nobody would know.
      unwrapResult(await writeInitFiles(ensured));

      return ensured;
    } catch (error) {
      throw new Error("Failed to get directory containing kubectl", { cause: error });
    }
  };
});
