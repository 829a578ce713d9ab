/*
 * Sends folder requests through the services to the real handlers and checks the answers against a
 * temporary tree on disk. The tests share that tree: some add folders below `pods`, while the root
 * keeps the six entries that the first test lists in full.
 */
import { chmod, mkdir, mkdtemp, rm, symlink, writeFile } from "node:fs/promises";
import { homedir, tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { createServices } from "../../connection/services.ts";
import { createFolderName, type Folder, listFolderName } from "../../dialogs/requests.ts";
import { serveFolders } from "./serve-folders.ts";

describe("folders for file dialogs", () => {
  const services = createServices<undefined>();
  let root: string;

  // The default for `from` is read at each call, so it finds the `root` that `beforeAll` has set
  // by then.
  const list = async (path: string, { from = root, isNew = false } = {}) => {
    const answer = await services.answer(listFolderName, { path, from, isNew }, undefined);

    return answer as Folder;
  };

  beforeAll(async () => {
    serveFolders(services);
    root = await mkdtemp(join(tmpdir(), "folders-"));
    await mkdir(join(root, "pods"));
    await writeFile(join(root, "log 10"), "");
    // Compared character by character, `log 10` would come before `log 9`; the numeric order puts
    // 9 first.
    await writeFile(join(root, "log 9"), "four");
    await writeFile(join(root, ".hidden"), "");
    await symlink(join(root, "pods"), join(root, "linked"));
    await symlink(join(root, "nowhere"), join(root, "broken"));
  });

  afterAll(() => rm(root, { recursive: true }));

  it("lists folders first and files by name, with what links lead to", async () => {
    const { entries } = await list(root);

    expect(entries.map(({ name, isFolder, size }) => [name, isFolder ? "folder" : size])).toEqual([
      ["linked", "folder"],
      ["pods", "folder"],
      [".hidden", 0],
      ["broken", undefined],
      ["log 9", 4],
      ["log 10", 0],
    ]);
    // A precision of -5 allows a difference below 10^5 / 2 = 50,000 milliseconds, so a slow run
    // still passes.
    expect(entries.at(-1)?.changedAt?.getTime()).toBeCloseTo(Date.now(), -5);
  });

  it("leaves time for other folders while it reads thousands of entries", async () => {
    const large = join(root, "pods", "large");
    await mkdir(large);
    await Promise.all(
      Array.from({ length: 2000 }, (_, index) => writeFile(join(large, `${index}`), "")),
    );
    let isListed = false;
    let others = 0;

    // `finally` also runs when the listing fails, so the loop below ends either way.
    const listing = list(large).finally(() => {
      isListed = true;
    });

    while (!isListed) {
      await list("pods");
      others += 1;
    }

    expect((await listing).entries).toHaveLength(2000);
    // If the 2000 reads were all queued at once, small listings would wait behind them; with 16 at
    // a time, they get their turn.
    expect(others).toBeGreaterThan(10);
  });

  it("understands a path as it is typed", async () => {
    await expect(list("pods/")).resolves.toMatchObject({ path: join(root, "pods") });
    await expect(list("..", { from: join(root, "pods") })).resolves.toMatchObject({ path: root });
    await expect(list("~")).resolves.toMatchObject({ path: homedir(), file: undefined });
    await expect(list("", { from: "" })).resolves.toMatchObject({ path: homedir() });
    await expect(list("log 9")).resolves.toMatchObject({ path: root, file: "log 9" });
    await expect(list("new", { isNew: true })).resolves.toMatchObject({ path: root, file: "new" });
  });

  it("says why a folder can't be shown", async () => {
    await expect(list("new")).rejects.toThrow(`“${root}/new” does not exist.`);
    // `isNew` forgives only a missing last part: `new/new` falls back to the folder `new`, and
    // reading that fails.
    await expect(list("new/new", { isNew: true })).rejects.toThrow("does not exist");
    await expect(list("log 9/new")).rejects.toThrow("does not exist");
  });

  // The superuser can read a folder despite mode 0, so nothing would be refused.
  it.skipIf(process.getuid?.() === 0)("says that a folder is closed to the user", async () => {
    const closed = join(root, "pods", "closed");
    await mkdir(closed);
    await chmod(closed, 0);

    await expect(list(closed)).rejects.toThrow(`You have no permission for “${closed}”.`);
  });

  it("creates a folder, but not over another", async () => {
    const path = join(root, "pods", "new");
    const create = () => services.answer(createFolderName, path, undefined);

    await create();
    await expect(list(path)).resolves.toMatchObject({ path, entries: [] });
    // `mkdir` runs without `recursive`, so a folder that is already there makes it fail with
    // EEXIST.
    await expect(create()).rejects.toThrow(`“${path}” exists already.`);
  });
});
