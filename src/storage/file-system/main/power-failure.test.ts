/*
 * Acts out a power failure on an ext4 disk that lives in an ordinary file: the disk is mounted and
 * written to, then its file is copied and the copy mounted. The copy holds just what had reached
 * the disk by that moment. Mounting takes root and loop devices, so the tests are skipped without
 * them.
 */
import { execFileSync } from "node:child_process";
import * as fs from "node:fs";
import { copyFile, mkdir, readdir, readFile, truncate, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { describe, expect, it, onTestFinished } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { removeIfExists } from "./remove-if-exists.ts";
import { writeAtomically, writeAtomicallySync } from "./write-atomically.ts";

const mount = async (disk: string) => {
  const folder = `${disk}-mounted`;
  await mkdir(folder);
  // By default ext4 flushes a new file by itself when it is renamed over another. With that turned
  // off, the content survives only if the code has flushed it.
  execFileSync("mount", ["-o", "loop,noauto_da_alloc", disk, folder]);
  onTestFinished(() => void execFileSync("umount", [folder]));

  return folder;
};

const mountCopy = async (disk: string) => {
  await copyFile(disk, `${disk}-copy`);

  return mount(`${disk}-copy`);
};

/** A disk of which the system writes by itself only every few seconds. */
const createDisk = async () => {
  const disk = join(await createTemporaryFolder(), "disk");
  await writeFile(disk, "");
  await truncate(disk, 8 * 1024 * 1024);
  execFileSync("mkfs.ext4", ["-q", disk]);

  return disk;
};

describe.skipIf(process.getuid?.() !== 0 || !fs.existsSync("/dev/loop-control"))(
  "when the power fails right after",
  () => {
    it.each([
      ["writeAtomically", writeAtomically],
      ["writeAtomicallySync", writeAtomicallySync],
    ])("has what %s has written", async (_name, write) => {
      const disk = await createDisk();
      const folder = await mount(disk);
      await write(fs, join(folder, "new/settings"), "old");
      await write(fs, join(folder, "new/settings"), "new");

      // The first mount stays during the copy: unmounting would write out what the system still
      // held back, and hide a missing flush.
      const after = await mountCopy(disk);

      expect(await readFile(join(after, "new/settings"), "utf8")).toBe("new");
      expect(await readdir(join(after, "new"))).toEqual(["settings"]);
    });

    it("has nothing that was removed", async () => {
      const disk = await createDisk();
      const folder = await mount(disk);
      await writeAtomically(fs, join(folder, "settings"), "old");
      await removeIfExists(fs, join(folder, "settings"));

      expect(await readdir(await mountCopy(disk))).toEqual(["lost+found"]);
    });
  },
);
