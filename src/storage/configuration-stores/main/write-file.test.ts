/*
 * Tries the file writer on a real file system, each test in a fresh temporary folder. Four child
 * processes at a time are killed in the middle of their changes, and the file must still hold a
 * whole state. The other tests look at a leftover beside the file, and at a bind mount, which a
 * rename can't replace. That last one mounts a tiny tmpfs, so it is skipped unless the tests run
 * as root.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdir, readdir, readFile, utimes, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { persistentStorageMainFeature } from "./feature.ts";
import { createProcess } from "./notebook.fixture.ts";
import { writeConfigurationFileInjectable } from "./write-file.ts";

let folder: string;

beforeEach(async () => {
  folder = await createTemporaryFolder();
});

const changer = join(import.meta.dirname, "change-until-killed.fixture.ts");

/** Lets main change a store, kills it at any moment, looks at the file, and so on. */
const killMain = async (place: string) => {
  await mkdir(place);
  // On a busy machine main takes long to start, and the test's time would run out.
  const end = Date.now() + 30_000;
  // The last change a child has told of. The next child gets this number plus one, so the count
  // goes on across kills.
  let last = 0;

  for (let kills = 0; kills < 5 && Date.now() < end; kills += 1) {
    const program = spawn(process.execPath, [changer, place, String(last + 1)]);
    const told = text(program.stdout);
    // The random wait of up to 300 ms starts at the first output, so a slow start doesn't use it
    // up.
    await once(program.stdout, "readable");
    await setTimeout(Math.random() * 300);
    program.kill("SIGKILL");

    // Output of "4\n5\n" gives 5: only the last line counts.
    last = Number((await told).trim().split("\n").at(-1));
    const content = JSON.parse(await readFile(join(place, "notebook.json"), "utf8"));
    // The next one may be in place before the process could say so.
    expect([last, last + 1]).toContain(content.notebook.pages.number);
  }
};

it("leaves the old content or the new one when main is killed", () =>
  Promise.all(["a", "b", "c", "d"].map((name) => killMain(join(folder, name)))));

it("removes what a crash has left beside the file", async () => {
  const leftover = join(folder, ".ostrel-00000000-0000-4000-8000-000000000000~");
  await writeFile(leftover, "");
  // Makes the leftover look decades old instead of just written.
  await utimes(leftover, 0, 0);
  const di = createProcess(folder, persistentStorageMainFeature);

  di.inject(writeConfigurationFileInjectable)(join(folder, "notebook.json"), {});

  await expect.poll(() => readdir(folder)).toEqual(["notebook.json"]);
});

describe.skipIf(process.getuid?.() !== 0)("on a file that nothing can take the place of", () => {
  it("writes in place, and brings back the old content when the disk is full", async () => {
    const disk = join(folder, "disk");
    const path = join(folder, "notebook.json");
    await mkdir(disk);
    execFileSync("mount", ["-t", "tmpfs", "-o", "size=64k", "tmpfs", disk]);

    try {
      // A bind mount needs a target that exists, hence the empty file.
      await Promise.all([writeFile(path, ""), writeFile(join(disk, "file"), "{}")]);
      execFileSync("mount", ["--bind", join(disk, "file"), path]);
      const di = createProcess(folder, persistentStorageMainFeature);
      const write = di.inject(writeConfigurationFileInjectable);

      write(path, { page: 1 });
      // 100,000 characters can't fit into 64 KiB, which are 65,536 bytes.
      expect(() => write(path, { page: "x".repeat(100_000) })).toThrow(
        /^Failed to write to .*the disk is full/,
      );

      expect(JSON.parse(await readFile(path, "utf8"))).toEqual({ page: 1 });
    } finally {
      execFileSync("umount", [path]);
      execFileSync("umount", [disk]);
    }
  });
});
