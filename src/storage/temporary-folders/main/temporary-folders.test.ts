/*
 * Plays out several runs of the application on one real folder: each start makes a new container,
 * which knows nothing of the folders that another has created, like a process started anew. The
 * names that are left in the end show what the cleanup spared.
 */
import { mkdir, readdir } from "node:fs/promises";
import { basename, join } from "node:path";
import { expect, it } from "vitest";
import {
  directoryForTemporaryFilesInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { createTemporaryFolderInjectionToken } from "./contracts.ts";
import { temporaryFoldersFeature } from "./feature.ts";
import { removeLeftTemporaryFoldersInjectable } from "./temporary-folders.ts";

it("removes what a killed run with the same user data has left, and nothing else", async () => {
  const parent = await createTemporaryFolder();
  const start = (userData: string) => {
    const di = getMainDiForUnitTesting({ additionalFeatures: [temporaryFoldersFeature] });
    substitute(di, directoryForTemporaryFilesInjectionToken, Promise.resolve(parent));
    substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));

    return di;
  };
  const create = async (di: ReturnType<typeof start>) =>
    basename(await di.inject(createTemporaryFolderInjectionToken)("some-files"));

  // Nothing closes this container, so its folder stays on disk, as after a kill.
  await create(start("/mine"));
  const ofOthers = await create(start("/other"));
  await mkdir(join(parent, "notes"));
  const next = start("/mine");
  const ofThisRun = await create(next);
  // The folder of this run bears the same mark as the one left behind, so only the set of own
  // folders saves it.
  await next.inject(removeLeftTemporaryFoldersInjectable).run();

  expect(new Set(await readdir(parent))).toEqual(new Set([ofOthers, ofThisRun, "notes"]));
});
