/*
 * Runs the file functions on a real temporary folder. The first group goes through a main and a
 * window container in turn, so that both have to give the same answers; the tests after it use
 * main alone for the order of writes, tidying up, writing only what differs and checking folders.
 * Both containers and the folder are made anew before each test, so an override or a leftover file
 * does not reach the next one. The last test builds a container of its own and puts a file system
 * in memory in the place of the disk.
 */
import { mkdir, readdir, readFile, rm, stat, utimes, writeFile } from "node:fs/promises";
import { createServer } from "node:net";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { beforeEach, describe, expect, it } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { type Injectable, isInjectable } from "#core/container/alias.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import * as contracts from "./contracts.ts";
import { getOverrideForFs, overrideFsInjectable, recordFileWrites } from "./main/contracts.ts";
import { fsMainFeature } from "./main/feature.ts";
import { fsWindowFeature } from "./page/feature.ts";

let processes: Awaited<ReturnType<typeof connectProcesses>>;
let folder: string;

beforeEach(async () => {
  processes = await connectProcesses({ main: [fsMainFeature], window: [fsWindowFeature] });
  folder = await createTemporaryFolder();
});

// Goes over whatever the contracts module exports, so a contract added later is covered without a
// change here.
it("has every function in main", () => {
  for (const injectable of Object.values(contracts).filter(isInjectable)) {
    expect(processes.main.inject(injectable as Injectable<() => unknown>)).toBeTypeOf("function");
  }
});

describe.each(["main", "window"] as const)("in %s", (name) => {
  let di: Container;

  // The containers exist only once the outer hook has run, which happens before this one; while
  // the tests are being collected there is nothing to read yet.
  beforeEach(() => {
    di = processes[name];
  });

  it("writes and reads values as JSON and YAML", async () => {
    // Neither "new" nor "deep" is there, so the write has to make both folders first.
    const path = join(folder, "new", "deep", "settings");
    const value = { theme: "dark", fonts: ["Größe"] };

    await di.inject(contracts.writeJsonFileInjectable)(path, value, { newLineInTheEnd: true });
    expect(await readFile(path, "utf8")).toBe(`${JSON.stringify(value, null, 2)}\n`);
    // The mask drops the bits for the file type, which stat keeps in the same number as the
    // permissions.
    expect((await stat(join(folder, "new"))).mode & 0o777).toBe(0o755);
    expect(await di.inject(contracts.readJsonFileInjectable)(path)).toEqual({ isOk: true, value });

    await di.inject(contracts.writeYamlFileInjectable)(path, value);
    expect(await di.inject(contracts.readYamlFileInjectable)(path)).toEqual({ isOk: true, value });
    // The path now holds YAML, which is no valid JSON. The parser's error has to come back as a
    // failed result, not as a rejection.
    expect(await di.inject(contracts.readJsonFileInjectable)(path)).toMatchObject({
      isOk: false,
      error: { name: "SyntaxError" },
    });
  });

  it("answers what the operating system says", async () => {
    const path = join(folder, "missing");
    const missing = { isOk: false, error: { code: "ENOENT", path } };

    expect(await di.inject(contracts.statInjectable)(path)).toMatchObject(missing);
    expect(await di.inject(contracts.unlinkInjectable)(path)).toMatchObject(missing);
    // A missing file counts as removed here, whereas unlink above reports it.
    expect(await di.inject(contracts.removeFileIfExistsInjectable)(path)).toMatchObject({
      isOk: true,
    });
    // The folder is there but is no file, so this failure must not pass for a missing one.
    expect(await di.inject(contracts.removeFileIfExistsInjectable)(folder)).toMatchObject({
      isOk: false,
    });
    expect(await di.inject(contracts.removePathInjectable)(path)).toMatchObject({ isOk: true });
    // The running executable is a file that surely exists, so a path below it fails with ENOTDIR.
    // Unlike a missing path, that is not taken as done.
    expect(
      await di.inject(contracts.removePathInjectable)(join(process.execPath, "inside a file")),
    ).toMatchObject({ isOk: false, error: { code: "ENOTDIR" } });
    expect(await di.inject(contracts.pathExistsInjectable)(path)).toBe(false);

    // The inode number is compared as a bigint, because a plain number loses precision above 2^53.
    expect(await di.inject(contracts.bigintStatInjectable)(folder)).toMatchObject({
      value: { kind: "directory", ino: (await stat(folder, { bigint: true })).ino },
    });
  });

  it("streams a file and writes to an open one", async () => {
    const path = join(folder, "numbers");
    // Each index is stored modulo 256, so 255 is followed by 0, and index 300 gives 44. The length
    // exceeds the 64 KiB that a Node file stream reads at a time by default.
    const bytes = new Uint8Array(300_000).map((_, index) => index);
    // With "wx+" the file is created for reading and writing, and opening fails if the path is
    // already there.
    const opening = await di.inject(contracts.openInjectable)(path, { flags: "wx+", mode: 0o700 });
    const descriptor = (opening as { readonly value: number }).value;
    await di.inject(contracts.writeInjectable)(descriptor, bytes);
    // Without a position, the second write goes on where the first ended, which makes 600,000
    // bytes.
    await di.inject(contracts.writeInjectable)(descriptor, bytes);
    await di.inject(contracts.closeInjectable)(descriptor);

    const chunks: Uint8Array[] = [];

    for await (const chunk of di.inject(contracts.createReadStreamInjectable)(path)) {
      chunks.push(chunk);
    }

    // Only the joined bytes are compared, so the stream may cut its chunks wherever it likes.
    expect(Buffer.concat(chunks).equals(Buffer.concat([bytes, bytes]))).toBe(true);
  });

  it("waits for a path and watches it until the watcher is closed", async () => {
    const path = join(folder, "a", "b");
    const waiting = di.inject(contracts.waitForPathInjectable)(path);
    // The pauses let the waiting begin before the folder appears, and let it notice the folder
    // before the file. Without them everything could be there at the first look, and nothing would
    // be watched.
    await setTimeout(100);
    await mkdir(join(folder, "a"));
    await setTimeout(100);
    await writeFile(path, "");
    await waiting;

    const watcher = di.inject(contracts.watchInjectable)(folder, { alwaysStat: true });
    const seen: unknown[] = [];
    watcher.on("add", (added, stats) => seen.push([added, stats?.size]));
    watcher.on("unlink", (removed) => seen.push(removed));
    // What is already in the folder is told before "ready". The folder "a" is missing from the
    // list because "add" is told for the file alone.
    await new Promise<void>((resolve) => watcher.on("ready", resolve));
    expect(seen).toEqual([[path, 0]]);

    await rm(path);
    await expect.poll(() => seen).toEqual([[path, 0], path]);
    // Closing twice must be harmless, and both promises have to resolve.
    await Promise.all([watcher.close(), watcher.close()]);
    // Node lists a native file watcher under this name for the whole process, so those used while
    // waiting for the path must be gone too.
    await expect.poll(() => process.getActiveResourcesInfo()).not.toContain("FSEventWrap");
  });

  it("tells nothing more once a watcher is closed", async () => {
    await Promise.all(["a", "b", "c"].map((file) => writeFile(join(folder, file), "")));
    const watcher = di.inject(contracts.watchInjectable)(folder);
    const seen: string[] = [];

    await new Promise<void>((resolve) =>
      watcher.on("add", (path) => {
        seen.push(path);
        // Closes from inside the first event, while two of the three files are still to be told.
        void watcher.close().then(resolve);
      }),
    );

    expect(seen).toHaveLength(1);
  });
});

it("leaves the text of the last call, however long those before take", async () => {
  const write = processes.main.inject(contracts.writeFileAtomicallyInjectable);
  const path = join(folder, "note");
  // The longest text, of 4,000,000 characters, comes first and the shortest last. If the writes
  // ran freely side by side, the short ones would tend to finish early and be overwritten by the
  // long ones.
  const texts = [20, 15, 10, 5, 0].map((length) => "x".repeat(length * 200_000));

  await Promise.all(texts.map((text) => write(path, text)));

  expect(await readFile(path, "utf8")).toBe("");
});

it("tidies up where it writes, and keeps nothing of a write that is done", async () => {
  const leftover = join(folder, ".ostrel-00000000-0000-4000-8000-000000000000~");
  await writeFile(leftover, "");
  // Sets both times to 1970, long before the write below.
  await utimes(leftover, 0, 0);
  const unfinished = new Set<string>();
  // Stands in for the registration of unfinished work: an id stays in the set until the returned
  // function is called. It has to be in place before the write function is injected below.
  processes.main.override(involveInGracefulCloseOfApplicationInjectionToken, () => (workId) => {
    unfinished.add(workId);

    return () => unfinished.delete(workId);
  });

  await processes.main.inject(contracts.writeFileAtomicallyInjectable)(join(folder, "note"), "");

  // Polled, so that the tidying may end after the write itself has resolved.
  await expect.poll(() => readdir(folder)).toEqual(["note"]);
  expect(unfinished.size).toBe(0);
});

describe("writing where the text differs", () => {
  it("compares with what was written last, and keeps to the mode", async () => {
    const write = processes.main.inject(contracts.writeFileAtomicallyIfChangedInjectable);
    const path = join(folder, "kubeconfig");
    await write(path, "one");
    // The file holds "one" when both calls are made. Comparing the second text with the disk at
    // that moment would skip it and leave "two", so it has to be compared with the write before
    // it.
    await Promise.all([write(path, "two"), write(path, "one")]);
    const before = await stat(path);
    await write(path, "one", { mode: 0o600 });
    const after = await stat(path);

    expect(await readFile(path, "utf8")).toBe("one");
    // The same inode shows that the file was not replaced by a new one, although its mode was
    // changed.
    expect([after.ino, after.mode & 0o777]).toEqual([before.ino, 0o600]);
  });

  it("leaves the file alone once it is aborted", async () => {
    const path = join(folder, "kubeconfig");
    const writing = processes.main.inject(contracts.writeFileAtomicallyIfChangedInjectable)(
      path,
      "one",
      { signal: AbortSignal.abort() },
    );

    expect(await writing).toMatchObject({ isOk: false, error: { name: "AbortError" } });
    // An empty folder means that no interim file was left behind either.
    expect(await readdir(folder)).toEqual([]);
  });

  it("is done before the application has closed", async () => {
    const write = processes.main.inject(contracts.writeFileAtomicallyIfChangedInjectable);
    const path = join(folder, "kubeconfig");
    // Neither write is awaited; closing the application has to wait for both, in their order.
    void write(path, "one");
    void write(path, "two");

    await processes.main.inject(closeApplicationInjectionToken)();

    expect(await readFile(path, "utf8")).toBe("two");
  });
});

it("tells why a path is no folder", async () => {
  const validate = processes.main.inject(contracts.validateDirectoryInjectable);
  const file = join(folder, "file");
  const socket = join(folder, "socket");
  await writeFile(file, "");
  const server = createServer().listen(socket);
  // The socket gets its place in the folder only when the server listens.
  await new Promise((resolve) => server.on("listening", resolve));

  // The last name has 300 characters, more than the 255 bytes that common file systems allow for
  // one name.
  const cases = [
    [folder, undefined],
    [file, "the provided path is a file and not a directory."],
    [socket, "the provided path is a socket and not a directory."],
    [join(folder, "missing"), "the provided path does not exist."],
    [join(file, "below"), "a prefix of the provided path is not a directory."],
    [join(folder, "x".repeat(300)), "the pathname is too long to be used."],
  ] as const;

  for (const [path, error] of cases) {
    expect(await validate(path)).toEqual(error ? { isOk: false, error } : { isOk: true });
  }

  server.close();
});

it("works in memory where side effects are substituted", async () => {
  const di = createContainer("test");
  registerFeature(di, fsMainFeature);
  di.register(
    getInjectable2({
      id: "facts",
      injectionToken: platformFactsInjectionToken,
      instantiate: () => () => ({ platform: "linux", workingFolder: "/" }) as PlatformFacts,
    }),
  );
  runAllTestUtilityRunnables(di);
  const recorded = recordFileWrites(getOverrideForFs());
  // Has to come before the first inject of a file function, since implementations take hold of fs
  // when they are created.
  overrideFsInjectable(di, recorded.fs);
  const path = "/home/anna/settings.json";

  await di.inject(contracts.writeJsonFileInjectable)(path, { theme: "dark" });
  di.inject(contracts.writeJsonFileSyncInjectable)("/home/anna/other.json", {});

  expect(await di.inject(contracts.readJsonFileInjectable)(path)).toMatchObject({
    value: { theme: "dark" },
  });
  expect(recorded.fs.readdirSync("/home/anna")).toEqual(["other.json", "settings.json"]);
  // The recorder notes the targets of rename, which the synchronous write does not go through, so
  // other.json is not listed.
  expect(recorded.writtenPaths).toEqual([path]);
});
