/*
 * Runs the clearing against real folders in a temporary user data folder and looks at what remains
 * and what was logged. Each test builds its own container through createMain, which sets the
 * command line and leads the path lookup to that folder.
 */
import { mkdir, readdir } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getNamedAppPathInjectable } from "#core/desktop-operations/main/contracts.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import type { ErrnoException } from "#core/utilities/errors/errors.ts";
import { result } from "#core/utilities/results/result.ts";
import { removePathSyncInjectable } from "#storage/file-system/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { clearStateOnFlagInjectable } from "./clear-state.ts";
import { clearStateMainFeature } from "./feature.ts";

/**
 * In the order in which the code removes them, since a test below compares the sequence. It is
 * alphabetical too, as readFolders sorts.
 */
const cleared = ["ostrel-local-storage", "ostrel-local-storage-v2", "persisted-state"];

let userData: string;
let logged: string[];

beforeEach(async () => {
  logged = [];
  userData = await createTemporaryFolder();

  // The additional "kubeconfigs" must survive. The inner folder makes sure that folders with
  // content are removed too.
  for (const name of [...cleared, "kubeconfigs"]) {
    await mkdir(join(userData, name, "some-folder"), { recursive: true });
  }
});

const createMain = (argument: string) => {
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, clearStateMainFeature);
  recordLog(di, logged, "info");
  substitute(di, getNamedAppPathInjectable, () => userData);
  // Just these two facts are filled in, hence the casts.
  substitute(di, platformFactsInjectionToken, {
    platform: process.platform,
    commandLineArguments: ["--hidden", argument],
  } as Partial<PlatformFacts> as PlatformFacts);

  return di;
};

const readFolders = async () =>
  (await readdir(userData, { withFileTypes: true }))
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name)
    .toSorted();

it("clears what is kept on the very switch only", async () => {
  // Arguments are compared as a whole, so "--clear-state=1" is not the switch and the folders
  // stay.
  createMain("--clear-state=1").inject(clearStateOnFlagInjectable).run();
  expect(await readFolders()).toEqual(["kubeconfigs", ...cleared]);

  createMain("--clear-state").inject(clearStateOnFlagInjectable).run();
  expect(await readFolders()).toEqual(["kubeconfigs"]);
  expect(logged.at(-1)).toBe("Persisted state cleared");
});

it("goes on where a folder can't be removed", async () => {
  const di = createMain("--clear-state");
  const failure = Object.assign(new Error("in use"), { code: "EBUSY" }) as ErrnoException;
  const removed: string[] = [];
  // Removes nothing: it notes the path, and fails for the first call alone.
  substitute(di, removePathSyncInjectable, (path) => {
    removed.push(path);

    return removed.length === 1 ? result.error(failure) : result.ok();
  });
  di.inject(clearStateOnFlagInjectable).run();

  // The two folders after the failed one were still tried.
  expect(removed).toEqual(cleared.map((name) => join(userData, name)));
  // Leaves out the first message, which announces the clearing.
  expect(logged.slice(1)).toEqual([
    `Failed to remove ${removed[0]}: in use`,
    "Persisted state clearing completed with 1 failure(s)",
  ]);
});
