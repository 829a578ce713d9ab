/*
 * Writes a configuration file synchronously and reports a failure twice: as an error thrown to the
 * caller, and as an entry in the shared problems. The next write to the same path that succeeds
 * takes the entry away.
 */
import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import { writeJsonFileSyncInjectable } from "#storage/file-system/contracts.ts";
import type { StoredState } from "../contracts.ts";

/** Writes the content of a configuration file. Whatever happens, the file holds the old one or the new. */
export const writeConfigurationFileInjectable = make("write-configuration-file", (di) => {
  const writeJsonFile = di.inject(writeJsonFileSyncInjectable);
  const problems = di.inject(fileProblemsInjectionToken);
  // Paths whose last write failed. A success deletes only what was set here, so an entry from
  // elsewhere stays.
  const unsaved = new Set<string>();

  return (path: string, content: StoredState): void => {
    const written = writeJsonFile(path, content);

    if (written.isOk) {
      if (unsaved.delete(path)) {
        runInAction(() => problems.delete(path));
      }

      return;
    }

    const problem = `Failed to write to ${path}: ${formatUnknownError(written.error)}`;
    unsaved.add(path);
    runInAction(() => problems.set(path, `${problem}. Ostrel goes on trying.`));

    throw new Error(problem, { cause: written.error });
  };
});
