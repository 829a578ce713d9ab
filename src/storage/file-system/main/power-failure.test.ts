import { execFileSync } from "node:child_process";
import * as fs from "node:fs";
import { copyFile, mkdir, readdir, readFile, truncate, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { writeAtomically, writeAtomicallySync } from "./write-atomically.ts";

const mount = async (disk: string) => {
  const folder = `${disk}-mounted`;
  await mkdir(folder);
  execFileSync("mount", ["-o", "loop,noauto_da_alloc", disk, folder]);
  onTestFinished(() => void execFileSync("umount", [folder]));

  return folder;
};

/** A disk of which the system writes by itself only every few seconds. */
const createDisk = async () => {
  const disk = join(await createTemporaryFolder(), "disk");
  await writeFile(disk, "");
  await truncate(disk, 8 * 1024 * 1024);
  execFileSync("mkfs.ext4", ["-q", disk]);

  return disk;
};

it.skipIf(process.getuid?.() !== 0 || !fs.existsSync("/dev/loop-control")).each([
  ["writeAtomically", writeAtomically],
  ["writeAtomicallySync", writeAtomicallySync],
])("has what %s has written when the power fails right after", async (_name, write) => {
  const disk = await createDisk();
  const folder = await mount(disk);
  await write(fs, join(folder, "new/settings"), "old");
  await write(fs, join(folder, "new/settings"), "new");

  await copyFile(disk, `${disk}-after`);
  const after = await mount(`${disk}-after`);

  expect(await readFile(join(after, "new/settings"), "utf8")).toBe("new");
  expect(await readdir(join(after, "new"))).toEqual(["settings"]);
});
