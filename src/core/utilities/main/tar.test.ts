/*
 * Tests reading from tar files that the system's own `tar` command packs into a temporary folder,
 * once for all tests. There is a plain archive, a compressed one and one cut short, and the same
 * three small, large and empty files are in each.
 */
import { execFileSync } from "node:child_process";
import { mkdir, mkdtemp, rm, truncate, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { listTarEntries, readFileFromTar } from "./tar.ts";

describe("tar files", () => {
  let folder = "";
  // Large enough to arrive in many chunks, and no valid JSON, which the last test relies on.
  const bytes = Buffer.alloc(300_000, "Größe ");

  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), "ostrel-tar-"));
    await mkdir(join(folder, "package"));
    await writeFile(join(folder, "package/package.json"), '{ "name": "größe" }');
    await writeFile(join(folder, "package/large"), bytes);
    await writeFile(join(folder, "package/empty"), "");

    // The leading "./" ends up in the entry names, so the tests can ask for "package/large" only
    // because names are normalized before they are compared.
    const pack = (...options: string[]) =>
      execFileSync("tar", [
        ...options,
        "-C",
        folder,
        "./package/package.json",
        "./package/large",
        "./package/empty",
      ]);
    pack("-cf", join(folder, "plain.tar"));
    pack("-czf", join(folder, "compressed.tgz"));
    pack("-cf", join(folder, "cut.tar"));
    // The cut falls within the 300,000 bytes of the large file, so its entry begins but never
    // completes, and the empty file behind it is out of reach.
    await truncate(join(folder, "cut.tar"), 100_000);
  });

  afterAll(() => rm(folder, { recursive: true }));

  it.each(["plain.tar", "compressed.tgz"])("are read: %s", async (name) => {
    const tarPath = join(folder, name);

    expect(await listTarEntries(tarPath)).toEqual([
      "package/package.json",
      "package/large",
      "package/empty",
    ]);
    expect(
      await readFileFromTar({ tarPath, filePath: "package/package.json", parseJson: true }),
    ).toEqual({ name: "größe" });
    expect((await readFileFromTar({ tarPath, filePath: "package/large" })).equals(bytes)).toBe(
      true,
    );
    expect(await readFileFromTar({ tarPath, filePath: "package/empty" })).toHaveLength(0);
  });

  // `/./` accepts any message that is not empty, where the wording comes from a library.
  it.each([
    ["plain.tar", "package/none", "Not found"],
    ["cut.tar", "package/large", /^reading file has failed \.\/package\/large: ./],
    ["cut.tar", "package/empty", /./],
    ["none.tar", "package/large", /ENOENT/],
    ["package/package.json", "package/large", /./],
  ])("in %s, reading %s fails with %s", async (name, filePath, message) => {
    await expect(readFileFromTar({ tarPath: join(folder, name), filePath })).rejects.toThrow(
      message,
    );
  });

  it("refuse to be read as JSON when they hold none", async () => {
    const file = { tarPath: join(folder, "plain.tar"), filePath: "package/large" };

    // Only failures of reading the bytes are wrapped in an error of their own, so that of
    // `JSON.parse` arrives unchanged.
    await expect(readFileFromTar({ ...file, parseJson: true })).rejects.toThrow(SyntaxError);
  });
});
