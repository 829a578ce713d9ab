/*
 * Starts a small script four times, each in a process of its own, and compares the path and
 * modification time of the cache file between starts. The starts build on each other: each finds
 * the folder as the one before left it.
 */
import { execFile } from "node:child_process";
import { mkdtempDisposable, readdir, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it } from "vitest";

it("keeps what the engine compiled for the next start, and writes it again only when it must", async () => {
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-code-cache-"));
  const script = join(folder.path, "main.cjs");
  const cacheDirectory = join(folder.path, "Main Code Cache");
  await writeFile(script, "(() => 6 * 7)()");

  /** Gives the one file that the cache then holds. */
  const start = async (version: string) => {
    const fixture = join(import.meta.dirname, "start-with-code-cache.fixture.ts");
    const parameters = [fixture, script, cacheDirectory, version];
    const { stdout } = await promisify(execFile)(process.execPath, parameters);
    expect(stdout).toBe("42\n");

    const files = await readdir(cacheDirectory);
    expect(files).toHaveLength(1);
    const path = join(cacheDirectory, files[0] ?? "");

    return { path, writtenAt: (await stat(path)).mtimeMs };
  };

  const first = await start("1.0.0");
  // The same path and the same time: the second start took the cache and wrote nothing.
  expect(await start("1.0.0")).toEqual(first);

  await writeFile(first.path, "damaged");
  // Taken after the damage, so that a later time can only come from the start that follows.
  const damaged = await stat(first.path);
  const mended = await start("1.0.0");
  expect(mended.path).toBe(first.path);
  expect(mended.writtenAt).toBeGreaterThan(damaged.mtimeMs);

  // The version begins the file's name. `start` also shows that the old file is gone, since it
  // expects just one.
  expect((await start("1.0.1")).path).not.toBe(first.path);
});
