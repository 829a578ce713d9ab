/*
 * Tries copying, moving and renaming on a real disk, through the main container. Each test starts
 * from a new folder with the same source tree: a file with unusual permissions, a relative link
 * beside it and a pipe. The tests look at the result and then at the disk, since a refused or
 * failed operation must also leave nothing behind. The system needs the mkfifo command, and the
 * group about another disk needs root to mount one.
 */
import { execFileSync } from "node:child_process";
import {
  chmod,
  link,
  lstat,
  mkdir,
  readdir,
  readFile,
  readlink,
  stat,
  symlink,
  utimes,
  writeFile,
} from "node:fs/promises";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import {
  copyInjectable,
  moveInjectable,
  renameInjectable,
  tryMoveFileOrRemoveInjectable,
} from "../contracts.ts";
import { fsMainFeature } from "./feature.ts";

let di: Container;
let folder: string;

/** The path of a name in the folder. */
const at = (...names: readonly string[]) => join(folder, ...names);

beforeEach(async () => {
  ({ main: di } = await connectProcesses({ main: [fsMainFeature], window: [] }));
  folder = await createTemporaryFolder();
  await mkdir(at("source", "below"), { recursive: true });
  await writeFile(at("source", "below", "text"), "new");
  // More than the process gives a new file by itself.
  await chmod(at("source", "below", "text"), 0o660);
  // The target is relative to the link's own folder, so a copied link leads to the copied text.
  await symlink("text", at("source", "below", "link"));
  // Node has no function that makes a pipe.
  execFileSync("mkfifo", [at("source", "pipe")]);
});

const done = { isOk: true };
const failure = (code: string, message: string) => ({ isOk: false, error: { code, message } });

describe("copy", () => {
  it("copies a folder with its links and permissions, but not its pipes", async () => {
    // Takes seconds, while mtimeMs is in milliseconds: 2,000,000 here is 2,000,000,000 below.
    await utimes(at("source", "below", "text"), 1_000_000, 2_000_000);
    const copy = di.inject(copyInjectable);

    expect(
      await copy(at("source"), at("made", "copy"), { preserveTimestamps: true }),
    ).toMatchObject(done);

    // The pipe is skipped without an error unless onFifoInSource says "fail".
    expect(await readdir(at("made", "copy"))).toEqual(["below"]);
    expect(await readlink(at("made", "copy", "below", "link"))).toBe("text");
    const { mode, mtimeMs } = await stat(at("made", "copy", "below", "text"));
    // With a umask of 022, a file created with mode 0o660 would end up as 0o640, so the copy has
    // to set the permissions itself.
    expect([mode & 0o777, mtimeMs]).toEqual([0o660, 2_000_000_000]);
    expect(await copy(at("source"), at("again"), { onFifoInSource: "fail" })).toMatchObject(
      failure("ENOTSUP", `Cannot copy FIFO "${at("source", "pipe")}"`),
    );
  });

  it("copies a folder over an earlier copy, with a link that leads nowhere", async () => {
    const copy = di.inject(copyInjectable);
    // Leads to nothing, so copying fails if it follows the link instead of reading it.
    await symlink("missing", at("source", "dead"));
    await copy(at("source"), at("copy"));
    // Changed after the first copy, to see that a folder that is already there takes on the
    // source's mode as well.
    await chmod(at("source", "below"), 0o700);

    expect(await copy(at("source"), at("copy"), { overwrite: true })).toMatchObject(done);
    expect(await readlink(at("copy", "dead"))).toBe("missing");
    expect((await stat(at("copy", "below"))).mode & 0o777).toBe(0o700);
  });

  it("asks the filter, which can leave out whole folders", async () => {
    const asked: string[] = [];
    // The answer is a promise, which is truthy in itself; without awaiting it, nothing would be
    // left out.
    const filter = async (source: string) => {
      asked.push(source);

      return !source.endsWith("below");
    };

    await di.inject(copyInjectable)(at("source"), at("copy"), { filter });

    // A folder is asked about before its contents, and nothing inside "below" is asked about once
    // it is refused. The pipe is asked about although it is not copied.
    expect(asked).toEqual([at("source"), at("source", "below"), at("source", "pipe")]);
    expect(await readdir(at("copy"))).toEqual([]);
  });

  // Without options the file that is there stays, and this still counts as success; errorOnExist
  // turns the same case into a failure.
  it.each([
    [{}, "old", done],
    [{ errorOnExist: true }, "old", { isOk: false, error: { code: "EEXIST" } }],
    [{ overwrite: true }, "new", done],
  ])("does with %o what it should to a file that is there", async (options, content, outcome) => {
    await writeFile(at("there"), "old");

    expect(
      await di.inject(copyInjectable)(at("source/below/text"), at("there"), options),
    ).toMatchObject(outcome);
    expect(await readFile(at("there"), "utf8")).toBe(content);
  });

  it("puts a file in the place of a link that leads to it", async () => {
    await symlink("source/below/text", at("link"));

    expect(
      await di.inject(copyInjectable)(at("source/below/text"), at("link"), { overwrite: true }),
    ).toMatchObject(done);
    // The link itself was replaced. Writing through it would have changed the source and left a
    // link here.
    expect((await lstat(at("link"))).isFile()).toBe(true);
    expect(await readFile(at("link"), "utf8")).toBe("new");
  });

  it.each([
    ["source", "source", "EEXIST", "'<to>' and '<from>' are the same file"],
    [
      "source",
      "source/below/text",
      "ENOTDIR",
      "Cannot overwrite non-directory '<to>' with directory '<from>'.",
    ],
    [
      "source/below/text",
      "source",
      "EISDIR",
      "Cannot overwrite directory '<to>' with non-directory '<from>'.",
    ],
    [
      "source",
      "source/new/copy",
      "ENOTSUP",
      "Cannot copy '<from>' to a subdirectory of itself, '<to>'.",
    ],
    [
      "source",
      "link/below/new/copy",
      "ENOTSUP",
      "Cannot copy '<from>' to a subdirectory of itself, '<to>'.",
    ],
  ])("refuses to copy %s to %s, and makes nothing", async (from, to, code, message) => {
    // The last case reaches the source through this link, which the two paths alone do not show.
    await symlink("source", at("link"));
    const text = message.replace("<from>", at(from)).replace("<to>", at(to));

    expect(await di.inject(copyInjectable)(at(from), at(to))).toMatchObject(failure(code, text));
    // These listings would show a "new" folder made on the way to a refused destination.
    expect(await readdir(at("source"))).toEqual(["below", "pipe"]);
    expect(await readdir(at("source", "below"))).toEqual(["link", "text"]);
  });

  it.each([
    [
      "source",
      "source/below",
      "EEXIST",
      'Cannot copy "<new>" to a subdirectory of itself, "<old>"',
    ],
    ["source/below", "source", "EISDIR", 'Cannot overwrite directory "<old>" with "<new>"'],
  ])("puts no link to %s in the place of one to %s", async (next, old, code, message) => {
    await symlink(at(next), at("new"));
    await symlink(at(old), at("old"));
    // The messages name the places the links lead to, not the links.
    const text = message.replace("<new>", at(next)).replace("<old>", at(old));

    expect(
      await di.inject(copyInjectable)(at("new"), at("old"), { overwrite: true }),
    ).toMatchObject(failure(code, text));
    // The old link must survive the refusal, so it may not be removed before the check.
    expect(await readlink(at("old"))).toBe(at(old));
  });
});

describe("move", () => {
  it("makes the folder, and puts a folder in the place of another only if it may", async () => {
    const move = di.inject(moveInjectable);
    await mkdir(at("there"));
    await writeFile(at("there", "old"), "");

    expect(await move(at("source"), at("there"))).toMatchObject(
      failure(
        "EEXIST",
        `Cannot rename "${at("source")}" to "${at("there")}" because target already exists.`,
      ),
    );
    // The folder is replaced, not merged: "old" is missing from the last listing.
    expect(await move(at("source"), at("there"), { overwrite: true })).toMatchObject(done);
    expect(await move(at("there"), at("made", "moved"))).toMatchObject(done);

    // Both earlier folders are gone, and no interim name is left beside the new one.
    expect(await readdir(folder)).toEqual(["made"]);
    // The pipe comes along when moving, whereas copying leaves it out.
    expect(await readdir(at("made", "moved"))).toEqual(["below", "pipe"]);
  });

  it("refuses to move a folder into itself by way of a link", async () => {
    // The destination's real path is below the source, though its written path is not.
    await symlink("source/below", at("link"));

    expect(await di.inject(moveInjectable)(at("source"), at("link", "moved"))).toMatchObject({
      error: { code: "ENOTSUP" },
    });
  });

  it("changes the case of a name where the disk tells no cases apart", async () => {
    // On this disk, only a second name of the same file looks like that.
    await link(at("source", "below", "text"), at("source", "below", "Text"));

    const moving = di.inject(moveInjectable)(
      at("source", "below", "text"),
      at("source", "below", "Text"),
    );

    // On POSIX systems, renaming one name of a file to another name of the same file succeeds and
    // changes nothing, so only the outcome is looked at.
    expect(await moving).toMatchObject(done);
  });

  // Mounting needs root. Where getuid does not exist, as on Windows, the comparison also skips the
  // group.
  describe.skipIf(process.getuid?.() !== 0)("to another disk", () => {
    beforeEach(async () => {
      await mkdir(at("disk"));
      // A mount of its own is a separate device, to which a plain rename fails, so moving has to
      // copy. Its 128 KiB are few enough to fill.
      execFileSync("mount", ["-t", "tmpfs", "-o", "size=128k", "tmpfs", at("disk")]);
      await mkdir(at("disk", "there"));
      await writeFile(at("disk", "there", "old"), "old");
    });

    // Runs after a failed test too, so that no mount stays behind in the temporary folder.
    afterEach(() => {
      execFileSync("umount", [at("disk")]);
    });

    it("copies, then removes the source", async () => {
      const moving = di.inject(moveInjectable)(at("source"), at("disk", "there"), {
        overwrite: true,
      });

      expect(await moving).toMatchObject(done);
      expect(await readdir(at("disk", "there", "below"))).toEqual(["link", "text"]);
      // The whole source is gone, with its pipe.
      expect(await readdir(folder)).toEqual(["disk"]);
    });

    it("leaves everything as it was when there is no room", async () => {
      // 200,000 bytes do not fit into the 131,072 of the disk, so the copy breaks off midway.
      await writeFile(at("source", "much"), "x".repeat(200_000));

      const moving = di.inject(moveInjectable)(at("source"), at("disk", "there"), {
        overwrite: true,
      });

      // Interim names end in "~"; the message must not show one to the user.
      expect(await moving).toMatchObject({
        error: { code: "ENOSPC", message: expect.not.stringContaining("~") },
      });
      // The old folder may give way only once the copy is complete, and the source may go only
      // after that.
      expect(await readFile(at("disk", "there", "old"), "utf8")).toBe("old");
      expect(await readdir(at("disk"))).toEqual(["there"]);
      expect(await readdir(at("source"))).toEqual(["below", "much", "pipe"]);
    });
  });
});

it("renames a file that got another name, and removes it where the new one is there", async () => {
  const moveOrRemove = di.inject(tryMoveFileOrRemoveInjectable);
  await writeFile(at("old"), "settings");

  // Unlike move, this does not make the missing folder. The old file has to stay, as the next call
  // renames it.
  expect(await moveOrRemove(at("old"), at("missing", "new"))).toMatchObject({
    error: { code: "ENOENT" },
  });
  expect(await moveOrRemove(at("old"), at("new"))).toMatchObject(done);
  // The old name is already gone, so a repeated call has nothing to do and succeeds.
  expect(await moveOrRemove(at("old"), at("new"))).toMatchObject(done);
  await writeFile(at("old"), "older settings");
  // With both files there, the old one is removed and the new one keeps its content, "settings"
  // and not "older settings".
  expect(await moveOrRemove(at("old"), at("new"))).toMatchObject(done);

  expect(await readdir(folder)).toEqual(["new", "source"]);
  expect(await readFile(at("new"), "utf8")).toBe("settings");
  expect(await di.inject(renameInjectable)(at("new"), at("source", "new"))).toMatchObject(done);
});
