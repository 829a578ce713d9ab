/*
 * Tries atomic writes on real files: against kills at random moments, through links, with owners
 * and permissions, against changes by others, on mounts, and on disks that are full or read-only.
 * Each test gets a fresh folder, and many list it at the end, since a temporary file left beside
 * the target would show there. Tests that mount something run as root only.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import * as fs from "node:fs";
import {
  chmod,
  chown,
  lutimes,
  mkdir,
  readdir,
  readFile,
  readlink,
  stat,
  symlink,
  writeFile,
} from "node:fs/promises";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { afterEach, beforeEach, describe, expect, it, onTestFinished } from "vitest";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { removeLeftovers } from "./temporary-files.ts";
import { writeAtomically, writeAtomicallySync } from "./write-atomically.ts";

let folder: string;

beforeEach(async () => {
  folder = await createTemporaryFolder();
});

it("leaves whole files when the process is killed, with all that it had said was written", async () => {
  const writer = join(import.meta.dirname, "write-until-killed.fixture.ts");
  const written = new Map<string, number>();
  // In memory, where there is some: a kill needs no disk, and flushing to one takes long.
  const place = await createTemporaryFolder(fs.existsSync("/dev/shm") ? "/dev/shm" : undefined);

  // On a busy machine the processes write little before they are killed, and the test's time would run out.
  const end = Date.now() + 30_000;

  for (let count = 0; count < 1000 && Date.now() < end; ) {
    // Numbers grow across processes, too: after a 7 and b 5, the next process starts all files at
    // 8. So a file that fell back to an older content shows a number that is too low.
    const next = Math.max(0, ...written.values()) + 1;
    const program = spawn(process.execPath, [writer, place, String(next)], {
      stdio: ["ignore", "pipe", "inherit"],
    });
    // Collecting starts before the kill, so the pipe is drained while the process still writes,
    // and the promise ends with the output.
    const told = text(program.stdout);
    // Waits for the first finished write, so that the random time isn't spent on the start of the
    // process.
    await once(program.stdout, "readable");
    await setTimeout(Math.random() * 600);
    program.kill("SIGKILL");

    for (const [, name = "", number] of (await told).matchAll(/(.) (\d+)\n/g)) {
      // Later lines replace earlier ones: "a 3" and "a 4" leave 4 for a, while both add to the
      // count.
      written.set(name, Number(number));
      count += 1;
    }

    for (const [name, number] of written) {
      const content = JSON.parse(await readFile(join(place, name), "utf8"));
      // A higher number is right as well: the kill may fall between a write and the line that
      // tells of it. A file cut short would already fail to parse.
      expect(content.number).toBeGreaterThanOrEqual(number);
    }
  }
});

describe.each([
  ["writeAtomically", writeAtomically],
  [
    "writeAtomicallySync",
    async (...args: Parameters<typeof writeAtomicallySync>) => writeAtomicallySync(...args),
  ],
] as const)("%s", (_name, write) => {
  it("keeps the owner and the permissions, and the links that lead to a file", async () => {
    const file = join(folder, "config");
    const link = join(folder, "link");
    await writeFile(file, "old");
    // More than the process gives a new file by itself.
    await chmod(file, 0o660);
    // Root has the id 0, which is falsy, so root hands the file to 1234. Other users may not give
    // files away and keep their own id.
    await chown(file, process.getuid?.() || 1234, process.getgid?.() || 1234);
    const { uid, gid } = await stat(file);
    await symlink("config", link);

    await write(fs, link, "new");

    expect(await readFile(file, "utf8")).toBe("new");
    // The mode holds the type, too: 0o100000 for a regular file, plus 0o660.
    expect(await stat(file)).toMatchObject({ uid, gid, mode: 0o100660 });
    expect(await readlink(link)).toBe("config");
    expect((await readdir(folder)).toSorted()).toEqual(["config", "link"]);
  });

  it("creates what a link leads to", async () => {
    // The link leads nowhere yet, so its real path can't be resolved. The target has to be read
    // from the link itself, and the folder "new" has to be created.
    await symlink("new/config", join(folder, "link"));

    await write(fs, join(folder, "link"), "new");

    expect(await readFile(join(folder, "new", "config"), "utf8")).toBe("new");
  });
});

it("gives a secret its permissions, also in the place of a file that others may read", async () => {
  const paths = [join(folder, "new", "secret"), join(folder, "existing")];
  await writeFile(join(folder, "existing"), "");

  for (const path of paths) {
    await writeAtomically(fs, path, "token", { mode: 0o600 });
    expect((await stat(path)).mode & 0o777).toBe(0o600);
  }
});

it("writes nothing over what others have written since", async () => {
  const path = join(folder, "config");
  // A missing file counts as empty text, so an empty `replaces` lets the first write through.
  await writeAtomically(fs, path, "one", { replaces: "" });
  await writeAtomically(fs, path, "two", { replaces: "one" });

  for (const replaces of ["", "one"]) {
    await expect(writeAtomically(fs, path, "three", { replaces })).rejects.toMatchObject({
      code: "ESTALE",
    });
  }

  expect(await readFile(path, "utf8")).toBe("two");
  expect(await readdir(folder)).toEqual(["config"]);
});

it.skipIf(process.getuid?.() !== 0)("writes into a file that is mounted by itself", async () => {
  const [path, source] = [join(folder, "config"), join(folder, "source")];
  await writeFile(source, "old");
  await writeFile(path, "");
  execFileSync("mount", ["--bind", source, path]);
  onTestFinished(() => void execFileSync("umount", [path]));
  // A mount point can't be replaced by a rename. The write then goes into the existing file, and
  // so reaches the source.
  await writeAtomically(fs, path, "new");

  expect(await readFile(source, "utf8")).toBe("new");
  expect((await readdir(folder)).toSorted()).toEqual(["config", "source"]);
});

describe.skipIf(process.getuid?.() !== 0)("on a small disk", () => {
  beforeEach(() => {
    // The mount covers the folder that the outer hook has just created. Its 128 KiB have room for
    // "old", but not for 200,000 characters.
    execFileSync("mount", ["-t", "tmpfs", "-o", "size=128k", "tmpfs", folder]);
  });

  afterEach(() => {
    execFileSync("umount", [folder]);
  });

  it.each(["full", "read-only"])(
    "keeps the old content when that is %s, and says so",
    async (state) => {
      const path = join(folder, "settings");
      await writeAtomically(fs, path, "old");

      if (state === "read-only") {
        execFileSync("mount", ["-o", "remount,ro", folder]);
      }

      await expect(writeAtomically(fs, path, "x".repeat(200_000))).rejects.toMatchObject({
        code: state === "full" ? "ENOSPC" : "EROFS",
        path,
        message: expect.stringContaining(`'${path}'`),
      });
      expect(() => writeAtomicallySync(fs, path, "x".repeat(200_000))).toThrow(
        /no space|read-only/,
      );
      expect(await readFile(path, "utf8")).toBe("old");
      expect(await readdir(folder)).toEqual(["settings"]);
    },
  );
});

it("removes what crashes have left, but nothing that may be under way", async () => {
  const old = ".ostrel-00000000-0000-4000-8000-000000000000~";
  const young = ".ostrel-00000000-0000-4000-8000-000000000001~";
  const replacedFolder = ".ostrel-00000000-0000-4000-8000-000000000002~";
  const link = ".ostrel-00000000-0000-4000-8000-000000000003~";
  await mkdir(join(folder, "notes~"));
  await mkdir(join(folder, replacedFolder));
  await symlink("missing", join(folder, link));
  await Promise.all([old, young].map((name) => writeFile(join(folder, name), "")));
  // Sets the times to 1970, far beyond the hour that is spared. `lutimes` changes the link itself,
  // where `utimes` would follow it to a missing file.
  await Promise.all([old, replacedFolder, link].map((name) => lutimes(join(folder, name), 0, 0)));

  // Written while the folder is being read.
  const gone = ".ostrel-00000000-0000-4000-8000-000000000004~";
  // Lists a name that has no file, and lists it first, so the search must get past it to reach the
  // others.
  const readNames = (path: string, callback: (error: null, names: readonly string[]) => void) =>
    callback(null, [gone, ...fs.readdirSync(path)]);

  await removeLeftovers({ ...fs, readdir: readNames } as unknown as typeof fs, folder);

  // The first stays for its age, the second because it is a folder, and "notes~" because its name
  // doesn't fit the pattern.
  expect((await readdir(folder)).toSorted()).toEqual([young, replacedFolder, "notes~"]);
});
