/*
 * Creates temporary folders whose names carry a mark derived from the user data directory, and
 * removes those that an earlier run has left. Creating one notes it in a set shared within the
 * container and registers its removal for the graceful close. The cleanup finds leftovers by the
 * mark and skips what the set holds.
 */
import { createHash } from "node:crypto";
import { lstat, mkdtemp, readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import {
  directoryForTemporaryFilesInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { createTemporaryFolderInjectionToken } from "./contracts.ts";

/** The folders of this run. */
export const ownTemporaryFoldersInjectable = make("own-temporary-folders", () => new Set<string>());

/** Stands in the names of the folders of all runs with these user data, of which there is one at a time. */
export const getMarkOfTemporaryFoldersInjectable = make(
  "get-mark-of-temporary-folders",
  (di) => async () => {
    const userData = await di.inject(directoryForUserDataInjectionToken);

    // The same directory gives the same 16 hex digits in each run, which is how a later run
    // recognises the folders.
    return `-${createHash("sha256").update(userData).digest("hex").slice(0, 16)}-`;
  },
);

export const createTemporaryFolderInjectable = provide(
  createTemporaryFolderInjectionToken,
  (di) => {
    const ownFolders = di.inject(ownTemporaryFoldersInjectable);
    const getMark = di.inject(getMarkOfTemporaryFoldersInjectable);
    const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

    return async (name) => {
      const parent = await di.inject(directoryForTemporaryFilesInjectionToken);
      // mkdtemp appends random characters, so two calls with one name get two folders:
      // "some-files" becomes "some-files-", the 16 digits, "-" and the random end.
      const folder = await mkdtemp(join(parent, `${name}${await getMark()}`));
      ownFolders.add(folder);
      involveInGracefulClose(`remove-temporary-folder(${folder})`, () =>
        rm(folder, { recursive: true, force: true }),
      );

      return folder;
    };
  },
);

export const removeLeftTemporaryFoldersInjectable = getInjectable({
  id: "remove-left-temporary-folders",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const parent = await di.inject(directoryForTemporaryFilesInjectionToken);
      const mark = await di.inject(getMarkOfTemporaryFoldersInjectable)();

      try {
        for (const name of await readdir(parent)) {
          const folder = join(parent, name);

          if (name.includes(mark) && !di.inject(ownTemporaryFoldersInjectable).has(folder)) {
            // lstat doesn't follow links, so a symbolic link with the mark in its name is no
            // directory here and stays. Where getuid doesn't exist, as on Windows, the owner is
            // compared with itself and passes.
            const stats = await lstat(folder);

            // Others may give theirs any name.
            if (stats.isDirectory() && stats.uid === (process.getuid?.() ?? stats.uid)) {
              await rm(folder, { recursive: true, force: true });
            }
          }
        }
      } catch (error) {
        // The first failure ends the loop, so the entries after it stay until a later run.
        di.inject(logWarningInjectionToken)("Could not remove what a killed run has left", error);
      }
    },
  }),
});
