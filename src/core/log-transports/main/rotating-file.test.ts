/*
 * Tests the rotating file on a real disk: how it numbers and drops files, and how it goes on when
 * folders vanish, renames fail or the process crashes. Each test gets a fresh folder and mostly
 * waits for `written`, which settles once the path is known and the waiting lines are handled.
 */
import { execFile } from "node:child_process";
import { mkdir, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { beforeEach, expect, it, vi } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { createRotatingFile } from "./rotating-file.ts";

let folder: string;

beforeEach(async () => {
  folder = await createTemporaryFolder();
});

it("keeps the youngest 16 files when more is written", async () => {
  const bytesOfFile = 1024 * 1024;
  const file = createRotatingFile(async () => join(folder, "run", "main.log"), {
    bytesOfFile,
    files: 16,
  });
  const line = "x".repeat(8 * 1024);
  // 20 MiB in lines of 8 KiB make 2560. With number, space and line break a line is a little
  // longer, so 127 fit into a file and 21 files are begun, of which 16 may remain.
  const lines = (20 * bytesOfFile) / line.length;

  // The loop never yields, so the path is still unknown and all lines wait in memory. The rotation
  // then happens while they are written out.
  for (let number = 1; number <= lines; number += 1) {
    file.write(`${number} ${line}`);
  }

  await file.written();

  const names = await readdir(join(folder, "run"));
  expect(names).toHaveLength(16);
  expect(names).toEqual(expect.arrayContaining(["main.log", "main1.log", "main15.log"]));

  const numbersIn = async (name: string) =>
    Array.from((await readFile(join(folder, "run", name), "utf8")).matchAll(/^\d+/gm), Number);
  const [newest, older] = await Promise.all(["main.log", "main1.log"].map(numbersIn));
  expect(newest?.at(-1)).toBe(lines);
  // No line may be lost between two files: the newest begins with 2541, the one before ends with
  // 2540.
  expect(older?.at(-1)).toBe((newest?.[0] ?? 0) - 1);

  for (const name of names) {
    expect((await stat(join(folder, "run", name))).size).toBeLessThanOrEqual(bytesOfFile);
  }
});

it("begins anew after the user has removed all logs", async () => {
  const path = join(folder, "run", "main.log");
  const file = createRotatingFile(async () => path, { bytesOfFile: 1024, files: 2 });

  for (const line of ["a", "b"]) {
    // In the first round there is nothing to remove, which `force` allows. In the second the
    // folder goes with "a" in it, so the write must create it again.
    await rm(join(folder, "run"), { recursive: true, force: true });
    file.write(line);
    await file.written();
  }

  expect(await readFile(path, "utf8")).toBe("b\n");
});

it("goes on in a full file that can't be renamed", async () => {
  const path = join(folder, "main.log");
  // A folder with something in it has the name that the full file should get, so the rename fails.
  await mkdir(join(folder, "main1.log", "in-the-way"), { recursive: true });
  vi.spyOn(console, "error").mockReturnValue();
  // "a" and its line break fill the 2 bytes, so each further line tries to rotate first.
  const file = createRotatingFile(async () => path, { bytesOfFile: 2, files: 2 });

  for (const line of ["a", "b", "c"]) {
    file.write(line);
    await file.written();
  }

  expect(await readFile(path, "utf8")).toBe("a\nb\nc\n");
});

it("does not pile up in memory what it can't write", async () => {
  const path = join(folder, "run", "main.log");
  // A file stands where the folder should be, so creating the folder fails and "a" can't be
  // written.
  await writeFile(join(folder, "run"), "in the way");
  vi.spyOn(console, "error").mockReturnValue();
  const file = createRotatingFile(async () => path, { bytesOfFile: 1024, files: 2 });
  file.write("a");
  await file.written();

  await rm(join(folder, "run"));
  file.write("b");
  await file.written();

  // "a" was dropped when its write failed. Had it been kept for another try, it would stand before
  // "b".
  expect(await readFile(path, "utf8")).toBe("b\n");
});

it("holds the last lines of a process that ends at once", async () => {
  const path = join(folder, "main.log");
  // Waiting after "a" makes the path known, so "b" is written synchronously, before the next
  // statement throws.
  const script = `
    import { createRotatingFile } from ${JSON.stringify(join(import.meta.dirname, "rotating-file.ts"))};
    const file = createRotatingFile(async () => ${JSON.stringify(path)}, { bytesOfFile: 1024, files: 2 });
    file.write("a");
    await file.written();
    file.write("b");
    throw new Error("crash");`;

  // The crash makes `execFile` reject, which is expected here.
  await promisify(execFile)(process.execPath, ["--input-type=module", "-e", script]).catch(
    () => undefined,
  );

  expect(await readFile(path, "utf8")).toBe("a\nb\n");
});
