/*
 * Runs main and windows as separate containers in one test process, joined by a fake message
 * bridge and sharing a real temporary folder. Time is fake and messages wait until the bridge is
 * told to deliver them, so each test decides what crosses on the way. `openMain` and `openWindow`
 * start syncing at once, and `settle` lets both sides come to rest before anything is compared.
 */
import { readdirSync, readFileSync } from "node:fs";
import { mkdir, rm, rmdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { observable, reaction, runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import {
  closeApplicationInjectionToken,
  handOverBeforeUnloadInjectionToken,
} from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { getMessageBridgeFake } from "#testing/message-bridge.ts";
import { substitute } from "#testing/overrides.ts";
import { createRandom } from "#testing/random.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import type { PersistentStorageOptions } from "../contracts.ts";
// biome-ignore lint/plugin: the two processes meet here
import { persistentStorageRendererFeature } from "../page/feature.ts";
import { persistentStorageMainFeature } from "./feature.ts";
import {
  createProcess,
  type Notebook,
  openNotebook,
  readFileImplementation,
} from "./notebook.fixture.ts";
import { configurationFilesListenerInjectable } from "./open-file.ts";

let folder: string;
let bridge: ReturnType<typeof getMessageBridgeFake>;
let main: Container | undefined;

beforeEach(async () => {
  useFakeTime();
  folder = await createTemporaryFolder();
  // Forgets main of the test before, so that a window can also be opened while there is none.
  main = undefined;
  bridge = getMessageBridgeFake();
  bridge.setAsync(true);
});

const path = () => join(folder, "notebook.json");

const openMain = async (options: Partial<PersistentStorageOptions> = {}) => {
  const di = createProcess(folder, persistentStorageMainFeature);
  bridge.involveMainLikeDi(di);
  // Windows opened later ask this container for the contents of its open files.
  main = di;
  const notebook = await openNotebook(di, options);
  notebook.storage.loadAndStartSyncing();

  return { di, ...notebook };
};

const openWindow = async (options: Partial<PersistentStorageOptions> = {}) => {
  const di = createProcess(folder, persistentStorageRendererFeature);
  di.register(readFileImplementation);
  bridge.involveRendererLikeDi(di);
  // Looks main up only when asked. Without main the answer is empty, as if no file were open.
  const getFiles = async () =>
    (await main?.inject(configurationFilesListenerInjectable).handler({})) ?? {};
  substitute(di, requestFromChannelInjectionToken, getFiles as never);
  const notebook = await openNotebook(di, options);
  notebook.storage.loadAndStartSyncing();

  return { di, ...notebook };
};

const readStored = () => JSON.parse(readFileSync(path(), "utf8"));

const settle = async () => {
  // Five rounds of 200 ms make up the full second that a failed hand-over waits, and each round
  // also delivers the messages that the round before has caused.
  for (let round = 0; round < 5; round += 1) {
    await advanceFakeTime(200);
    await bridge.messagePropagationRecursive();
  }
};

it.each(Array.from({ length: 20 }, (_, index) => index + 1))(
  "keeps every change of main and two windows, whatever crosses on the way (%i)",
  async (seed) => {
    // The seed makes a failing run repeatable: the same number gives the same steps, pauses and
    // deliveries.
    const random = createRandom(seed);
    const pick = (below: number) => Math.floor(random() * below);
    const processes = [await openMain(), await openWindow(), await openWindow()];
    const expected: Record<string, number> = {};
    const ids: string[] = [];

    for (let step = 1; step <= 100; step += 1) {
      const index = pick(3);
      const { read, change } = processes[index] as (typeof processes)[number];
      // Each process has a page of its own, so the last value written to it is certain whatever
      // the others do. "page-of-all" is contested by all three and therefore left out of
      // `expected`; they only have to agree on it.
      const page = `page-${index}`;

      if (pick(3) === 0) {
        ids.push(String(step));
        change({ notes: [...(read().notes ?? []), { id: String(step) }] });
      } else {
        expected[page] = step;
        change({ pages: { ...read().pages, [page]: step, "page-of-all": step } });
      }

      // At most 79 ms, less than the pause of 100 ms between hand-overs, so that changes pile up.
      // Messages are delivered in about a third of the steps only.
      await advanceFakeTime(pick(80));

      if (pick(3) === 0) {
        await bridge.messagePropagation();
      }
    }

    await settle();
    const inFile = readStored().notebook;

    expect(inFile.pages).toMatchObject(expected);
    // Sorted, because the order of notes depends on which change reached main first. A lost or
    // doubled note would still show.
    expect(inFile.notes.map(({ id }: { id: string }) => id).toSorted()).toEqual(ids.toSorted());
    expect(processes.map(({ read }) => read())).toEqual([inFile, inFile, inFile]);
  },
);

it("keeps what other versions have put into the file, and starts with what it holds", async () => {
  await writeFile(path(), JSON.stringify({ notebook: { pages: { a: 1 } }, drafts: ["b"] }));
  const { read, change } = await openMain();

  expect(read()).toEqual({ pages: { a: 1 } });
  change({ pages: { a: 2 } });
  await settle();

  // Main sets only the keys its store has, here "notebook", so "drafts" stays. The file also holds
  // the recorded version, hence the loose match.
  expect(readStored()).toMatchObject({ notebook: { pages: { a: 2 } }, drafts: ["b"] });
});

it.each([{ pages: { a: 1 } }, {}])(
  "joins what main loads, %j, with what a window has changed before",
  async (notebook) => {
    // Opened before main, so its change finds nobody to write it and has to be kept until main is
    // there.
    const window = await openWindow();
    await settle();
    window.change({ notes: [{ id: "from window" }] });
    await settle();
    await writeFile(path(), JSON.stringify({ notebook }));

    await openMain();
    await settle();

    const joined = { ...notebook, notes: [{ id: "from window" }] };
    expect(window.read()).toEqual(joined);
    expect(readStored().notebook).toEqual(joined);
  },
);

it("gives a window what main holds when the file has been damaged since", async () => {
  const main = await openMain();
  main.change({ pages: { a: 1 } });
  await settle();
  // Cut off in the middle, so the window can't get the page from the disk. Main still has it in
  // memory.
  await writeFile(path(), '{"notebook": {');

  const window = await openWindow();
  await settle();
  expect(window.read()).toEqual({ pages: { a: 1 } });
  window.change({ notes: [{ id: "b" }] });
  await settle();

  expect(window.read()).toEqual({ pages: { a: 1 }, notes: [{ id: "b" }] });
  expect(readStored().notebook).toEqual(window.read());
});

it("refuses to begin with what can't be read, which it would overwrite", async () => {
  // A directory in the place of the file makes reading fail without the content being damaged, so
  // nothing may be put aside and opening has to throw.
  await mkdir(path());

  await expect(openMain()).rejects.toThrow(`Failed to read ${path()}`);
});

// The first is valid JSON but a list, the second ends too early. Both count as damaged.
it.each(["[]", '{"notebook": {'])(
  "sets a damaged file aside that holds %s, tells of it, and saves changes again",
  async (content) => {
    await writeFile(path(), content);
    const { di, change } = await openMain();
    change({ pages: { a: 1 } });
    await settle();
    const aside = readdirSync(folder).find((name) => name.includes("~"));

    expect(readFileSync(join(folder, String(aside)), "utf8")).toBe(content);
    expect(di.inject(fileProblemsInjectionToken).get(path())).toContain("was damaged");
    expect(readStored().notebook).toEqual({ pages: { a: 1 } });
  },
);

it("tells what can't be saved for as long as it isn't", async () => {
  const { di, change } = await openMain();
  const problems = di.inject(fileProblemsInjectionToken);
  // The file exists already, as syncing writes it at the start. A directory in its place makes
  // each further write fail.
  await rm(path());
  await mkdir(path());
  change({ pages: { a: 1 } });
  await settle();
  expect(problems.get(path())).toContain(`Failed to write to ${path()}`);

  // The next try is at most a second away. Once it succeeds, the problem has to vanish from the
  // map as well.
  await rmdir(path());
  await settle();
  await settle();
  expect(problems.size).toBe(0);
  expect(readStored().notebook).toEqual({ pages: { a: 1 } });
});

it("keeps stores apart", async () => {
  const main = await openMain();
  // Both stores of main listen on the same channel, so only the path in a message tells them
  // apart.
  const diary = await openNotebook(main.di, { configName: "diary" });
  diary.storage.loadAndStartSyncing();
  const window = await openWindow();
  await settle();
  diary.change({ pages: { diary: 1 } });
  await settle();
  expect(window.read()).toEqual({});

  window.change({ pages: { notebook: 1 } });
  await settle();
  expect([main.read(), diary.read()]).toEqual([
    { pages: { notebook: 1 } },
    { pages: { diary: 1 } },
  ]);
});

it("tells a window what main has made of its change", async () => {
  const pages = observable.box(1);
  // This main allows 9 at most, so what it holds after a change can differ from what the window
  // has sent.
  await openMain({
    fromStore: ({ notebook }) =>
      runInAction(() => pages.set(Math.min((notebook as Notebook | undefined)?.pages?.a ?? 1, 9))),
    toJSON: () => ({ notebook: { pages: { a: pages.get() } } }),
  });
  const { read, change } = await openWindow();

  // 20 becomes 9, which is a change for main. 30 becomes 9 again, so main's state stays equal, and
  // yet the window needs an answer or it would remain at 30.
  for (const tooMany of [20, 30]) {
    change({ pages: { a: tooMany } });
    await settle();

    expect(read()).toEqual({ pages: { a: 9 } });
  }
});

it("follows main again after an answer that a window could not take", async () => {
  const main = await openMain();
  main.change({ pages: { a: 1 } });
  const fromStore = vi.fn();
  await openWindow({ fromStore, toJSON: () => ({}) });
  // Fails for one answer only; the calls after it work again.
  fromStore.mockImplementationOnce(() => {
    throw new Error("not now");
  });
  // The error comes out of the delivery of messages, which `settle` awaits.
  await expect(settle()).rejects.toThrow("not now");

  main.change({ pages: { a: 2 } });
  await settle();

  expect(fromStore).toHaveBeenLastCalledWith({ notebook: { pages: { a: 2 } } });
});

it("never lets a window jump back while main's answers are slow", async () => {
  await openMain();
  const window = await openWindow();
  await settle();
  const seen: unknown[] = [];
  onTestFinished(
    reaction(
      () => window.read().pages?.a,
      (a) => seen.push(a),
    ),
  );

  // An answer to 1 may still be on its way when the window is already at 2. Taking it over as it
  // is would add another 1 to `seen`.
  for (const a of [1, 2, 3]) {
    window.change({ pages: { a } });
    await advanceFakeTime(100);
    await bridge.messagePropagation();
  }
  await settle();

  expect(seen).toEqual([1, 2, 3]);
});

it("hands over the latest changes of a page that goes", async () => {
  const main = await openMain();
  const window = await openWindow();
  window.change({ pages: { a: 1 } });

  // No time has passed since the change, so no timer has run and these calls alone must send it.
  for (const handOver of window.di.injectMany(handOverBeforeUnloadInjectionToken)) {
    handOver();
  }
  await bridge.messagePropagation();

  expect(main.read()).toEqual({ pages: { a: 1 } });
});

it("writes the latest changes as the application closes, and none afterwards", async () => {
  const { di, change } = await openMain();
  // The pause after the first write is still running, so closing has to write this change itself.
  change({ pages: { a: 1 } });
  await di.inject(closeApplicationInjectionToken)();
  // The store still changes in memory, but nothing follows it any more.
  change({ pages: { a: 2 } });
  await settle();

  expect(readStored().notebook).toEqual({ pages: { a: 1 } });
});

it("leaves a crash no time to lose a change of a window", async () => {
  await openMain();
  const window = await openWindow();
  await settle();

  window.change({ pages: { a: 1 } });
  // `settle` has let earlier pauses end, so the change must leave at once instead of waiting for
  // 100 ms.
  await advanceFakeTime(1);
  await bridge.messagePropagation();

  expect(readStored().notebook).toEqual({ pages: { a: 1 } });
});

it("goes on trying to write what it could not", async () => {
  const { change } = await openMain();
  await rm(path());
  await mkdir(path());
  // Changed only once, so the later write has to come from a repeated try and not from another
  // change.
  change({ pages: { a: 1 } });
  await settle();
  await rmdir(path());
  await settle();

  expect(readStored().notebook).toEqual({ pages: { a: 1 } });
});

it("shows a new window what main holds also while that can't be written", async () => {
  const main = await openMain();
  await rm(path());
  await mkdir(path());
  main.change({ pages: { a: 1 } });
  await settle();

  // The failed write has left main's file model at its older content, so the page can reach this
  // window only through a message from the store.
  const window = await openWindow();
  await settle();
  expect(window.read()).toEqual({ pages: { a: 1 } });

  // Removing the page has to survive the failed writes too, without the older state coming back.
  window.change({ pages: {} });
  await rmdir(path());
  await settle();
  await settle();
  expect(readStored().notebook).toEqual({ pages: {} });
});
