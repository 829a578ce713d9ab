/*
 * Runs `prepareProfile` over what an earlier browser or somebody else may have left in a profile:
 * locks, sockets and a link in place of the session storage. The locks are symbolic links made by
 * hand, whose targets end in a process number. Each test ends with `removeSessionStorage`, because
 * that storage may lie in /dev/shm, outside the temporary folder.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, lstatSync } from "node:fs";
import { mkdir, readdir, symlink, writeFile } from "node:fs/promises";
import { hostname } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { prepareProfile, removeSessionStorage } from "./profile.ts";

const browser = "/usr/bin/chromium";

it("takes the lock away that a browser has left behind, and leaves it to one that is still ending", async () => {
  const folder = await createTemporaryFolder();
  const profile = prepareProfile(browser, folder);
  onTestFinished(() => removeSessionStorage(profile));
  const lock = join(profile, "SingletonLock");
  // Looks at the link itself, since its target names no real file.
  const isThere = () => lstatSync(lock, { throwIfNoEntry: false }) !== undefined;
  // The shell waits for input with the profile's path in its command line, by which a holder is
  // recognized under /proc.
  const ending = spawn("sh", ["-c", "read line", `--user-data-dir=${profile}`]);
  await once(ending, "spawn");

  // The first runs, but is no browser of ours.
  for (const holder of [`${hostname()}-${process.pid}`, "old-name-2", "old-name-99999999"]) {
    // Would fail with EEXIST if the round before had left its lock.
    await symlink(holder, lock);
    prepareProfile(browser, folder);
    expect(isThere()).toBe(false);
  }

  // The host name is a foreign one, yet the lock stays: where /proc exists, the command line
  // decides.
  await symlink(`old-name-${ending.pid}`, lock);
  prepareProfile(browser, folder);
  expect(isThere()).toBe(true);
  ending.kill();
});

it.each([
  ["its folder", [], []],
  ["nothing of others", ["notes"], ["notes"]],
])("removes the socket that a killed browser has left behind, and %s", async (_, others, left) => {
  const folder = await createTemporaryFolder();
  const profile = prepareProfile(browser, folder);
  onTestFinished(() => removeSessionStorage(profile));
  const socketFolder = join(folder, "org.chromium.Chromium.x");
  await mkdir(socketFolder);
  await Promise.all(
    ["SingletonSocket", ...others].map((name) => writeFile(join(socketFolder, name), "")),
  );
  await symlink(join(socketFolder, "SingletonSocket"), join(profile, "SingletonSocket"));
  // The socket is looked at only once the lock has proved stale, so the test needs a holder that
  // is gone.
  await symlink("old-name-99999999", join(profile, "SingletonLock"));
  prepareProfile(browser, folder);

  expect(existsSync(socketFolder) ? await readdir(socketFolder) : []).toEqual(left);
  expect(existsSync(socketFolder)).toBe(left.length > 0);
});

it("empties no folder that somebody else's link leads to", async () => {
  const folder = await createTemporaryFolder();
  const profile = prepareProfile(browser, folder);
  onTestFinished(() => removeSessionStorage(profile));
  const own = join(folder, "photos");
  await mkdir(own);
  await writeFile(join(own, "one"), "");
  const storage = join(profile, "Default", "Session Storage");
  // Makes room for the link, as `prepareProfile` has already put its own entry there.
  removeSessionStorage(profile);
  expect(existsSync(storage)).toBe(false);
  await symlink(own, storage);
  prepareProfile(browser, folder);

  expect(existsSync(join(own, "one"))).toBe(true);
});
