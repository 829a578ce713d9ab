/*
 * Runs the window's local storage against a main process and a temporary folder, and judges it by
 * the files on the disk, the log and what a later window reads. Tests that need stored data lay it
 * out before the window starts, as loading happens during the start. They then change lists
 * through the injectables of one feature. Closing a window gracefully writes what is left, while
 * closing its page just cuts it off. Starts within one test share the user data, so a second
 * window finds what the first has written.
 */
import { mkdir, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { beforeEach, expect, it } from "vitest";
import { z } from "zod";
import {
  closeApplicationInjectionToken,
  handOverBeforeUnloadInjectionToken,
} from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { make } from "#core/container/injectable.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { startMainWithWindows } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import {
  createStorageArrayInjectionToken,
  initializationOfLocalStorageInjectionToken,
  type StorageArray,
} from "./contracts.ts";
import { localStorageFeature } from "./feature.ts";
import { localStorageFeatureForRenderer } from "./page/feature.ts";

let userData: string;
let folder: string;
let logged: string[];

beforeEach(async () => {
  userData = await createTemporaryFolder();
  // Left uncreated, as on a first start. Tests that need something in it create it themselves.
  folder = join(userData, "ostrel-local-storage-v2");
  logged = [];
});

const isText = toValidatingTransformer(z.string());
const isNumber = toValidatingTransformer(z.number());

/**
 * The slash in the key must not lead to a folder of its own: the file is to be named `some%2Fkey`.
 */
const textsInjectable = make("texts", (di) =>
  di.inject(createStorageArrayInjectionToken)(di, {
    storageKey: "some/key",
    validatingTransformer: isText,
  }),
);

const numbersInjectable = make("numbers", (di) =>
  di.inject(createStorageArrayInjectionToken)(di, {
    storageKey: "numbers",
    validatingTransformer: isNumber,
  }),
);

/**
 * The id is also the name of the folder for both lists, as it reaches them as `sourceNamespace`.
 */
const someFeature = getFeature({
  id: "some-feature",
  register: (di) => di.register(textsInjectable, numbersInjectable),
});

const startWindow = async () => {
  const { main, openWindow } = await startMainWithWindows([localStorageFeature, fsMainFeature], {
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
      recordLog(di, logged);
    },
  });

  return { main, ...(await openWindow([localStorageFeatureForRenderer, someFeature])) };
};

const close = (process: Container) => process.inject(closeApplicationInjectionToken)();
const read = <Item>(array: StorageArray<Item>) => [...array.values()];

it("keeps lists from one window to the next", async () => {
  const { main, window } = await startWindow();
  const texts = window.inject(textsInjectable);
  expect(texts.isInInitialState).toBe(true);
  texts.push("b", "c", "x");
  // What comes so soon after that is written is yet to be when the window closes.
  await expect.poll(() => readdir(join(folder, "some-feature")).catch(() => [])).toHaveLength(1);
  // The pause of a second has begun, so these changes wait: b, c, x becomes a, b, c, x, then a, b,
  // c, then a, B, c.
  texts.unshift("a");
  texts.removeBy((text) => text === "x");
  texts.set(1, "B");
  // Validation throws before anything is added or stored, so the file below holds no 1.
  expect(() => texts.push(1 as never)).toThrow();
  await close(window);

  expect(await readFile(join(folder, "some-feature", "some%2Fkey"), "utf8")).toBe('["a","B","c"]');
  const next = await startWindow();
  expect(read(next.window.inject(textsInjectable))).toEqual(["a", "B", "c"]);
  expect(logged).toEqual([]);
  // `localStorageFeature` alone brings no loading to main, and whoever waits there must still be
  // let through.
  await main.inject(initializationOfLocalStorageInjectionToken);
});

it("leaves a crash no time to lose a change", async () => {
  const { window, closePage } = await startWindow();
  window.inject(textsInjectable).push("a");
  // Real time, and far less than the pause between writes: enough for the text to reach main,
  // which then finishes without the page.
  await setTimeout(50);
  closePage();

  await expect.poll(() => readdir(join(folder, "some-feature")).catch(() => [])).toHaveLength(1);
});

it("tries again to write what it could not", async () => {
  // The next try comes ten seconds after the failure, too long to wait for in real time.
  useFakeTime();
  await mkdir(folder);
  const { window } = await startWindow();
  // Put there after loading, which would have removed it. A file of this name keeps the feature's
  // folder from being created, so the write fails.
  await writeFile(join(folder, "some-feature"), "");
  window.inject(textsInjectable).push("a");
  await expect
    .poll(() => logged)
    .toContain(`Failed to write data file for "some-feature"'s storage "some/key"`);

  await rm(join(folder, "some-feature"));
  await advanceFakeTime(10_000);

  const path = join(folder, "some-feature", "some%2Fkey");
  // A failed read becomes text here, so the poll goes on until the file exists.
  await expect.poll(() => readFile(path, "utf8").catch(String)).toBe('["a"]');
});

it("hands the last changes over to main when the page goes", async () => {
  const { window, closePage } = await startWindow();
  window.inject(textsInjectable).push("last");
  window.inject(numbersInjectable).push(1);

  // Nothing is awaited between the changes and the end of the page, so the regular writing has had
  // no turn. Only what the handlers send before they return can reach main.
  for (const handOver of window.injectMany(handOverBeforeUnloadInjectionToken)) {
    handOver();
  }

  closePage();
  await expect.poll(() => readdir(join(folder, "some-feature")).catch(() => [])).toHaveLength(2);
});

it("removes what makes no sense, and leaves what can't be read", async () => {
  // A folder where a file should be can't be read as text, but stays. The next lines add broken
  // JSON, a file in place of a feature's folder, and a name that stands for no feature.
  await mkdir(join(folder, "some-feature", "some%2Fkey"), { recursive: true });
  await writeFile(join(folder, "some-feature", "numbers"), "[1, 2");
  await writeFile(join(folder, "other-feature"), "");
  await writeFile(join(folder, ".DS_Store"), "");

  const { window } = await startWindow();

  // Sorted, since the files are read side by side and may fail in any order. `.DS_Store` leaves no
  // message.
  expect(logged.toSorted()).toEqual([
    'Failed to deserialize storage data for the feature "some-feature" and the key "numbers"',
    'Failed to read the storage file for the feature "some-feature" and the key "some/key"',
    'Failed to read the storage files for the feature "other-feature"',
  ]);
  expect((await readdir(folder)).toSorted()).toEqual([".DS_Store", "some-feature"]);
  expect(await readdir(join(folder, "some-feature"))).toEqual(["some%2Fkey"]);

  // What takes its place puts it aside.
  window.inject(textsInjectable).push("new");
  await close(window);
  const names = (await readdir(join(folder, "some-feature"))).toSorted();
  // The bare name sorts first, so `names[1]` is what was put aside, and it is still a folder.
  expect(names).toEqual(["some%2Fkey", expect.stringMatching(/^some%2Fkey~\d+$/)]);
  expect((await stat(join(folder, "some-feature", names[1] as string))).isDirectory()).toBe(true);
});

it("starts anew where another version has stored no list, and keeps that aside", async () => {
  await mkdir(join(folder, "some-feature"), { recursive: true });
  // Valid JSON, so loading keeps it. That it is no list shows only when the list is created.
  await writeFile(join(folder, "some-feature", "numbers"), '{"first":1}');
  const { window } = await startWindow();

  window.inject(numbersInjectable).push(2);
  await close(window);

  const names = (await readdir(join(folder, "some-feature"))).toSorted();
  const texts = names.map((name) => readFile(join(folder, "some-feature", name), "utf8"));
  // `numbers` sorts before the longer name that the old file got, so the new list comes first.
  expect(await Promise.all(texts)).toEqual(["[2]", '{"first":1}']);
});

it("starts anew where a file lies in place of the folder", async () => {
  await writeFile(folder, "");
  const { window } = await startWindow();
  // The file itself has been removed by now, which lets the first write create the folder.
  expect(logged).toEqual(["Failed to read feature names from storage folder"]);

  window.inject(textsInjectable).push("a");
  await close(window);
  expect(await readdir(folder)).toEqual(["some-feature"]);
});

it("keeps items of another version of the application", async () => {
  await mkdir(join(folder, "some-feature"), { recursive: true });
  await writeFile(join(folder, "some-feature", "numbers"), '[1,"two",3]');
  const { window } = await startWindow();
  const numbers = window.inject(numbersInjectable);
  expect(read(numbers)).toEqual([1, 3]);

  numbers.pop();
  await close(window);
  // Loading gives 1 and 3, `pop` takes the 3, and the refused "two" is stored behind what is left.
  expect(await readFile(join(folder, "some-feature", "numbers"), "utf8")).toBe('[1,"two"]');
});
