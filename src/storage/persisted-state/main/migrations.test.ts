/*
 * Checks that migrations run once and in order across processes, restarts, failures and crashes,
 * and that in doubt they are skipped rather than run again. Each test notes in `ran` what its
 * callbacks did, and compares that with the order numbers that the recovery records list as
 * skipped. Restarts use the same folder, so what has been applied must come from the files there.
 */
import { readdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  clearPoisonedStateInjectionToken,
  recoveryRecordsInjectionToken,
} from "#storage/persisted-state/migrations/contracts.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { getPersistedInjectionToken, type PersistableState } from "../contracts.ts";
import { migrate, someMigrationInjectionToken } from "./migrations.fixture.ts";
import { startInTest } from "./start-in-test.fixture.ts";

let userData: string;
let ran: string[];

const start = () => startInTest({ userData, features: [migrationsFeature] });

/**
 * Gives one list of order numbers per record, so [[2, 3]] is a single record that skipped two
 * migrations.
 */
const getSkipped = async (di: Container) =>
  (await di.inject(recoveryRecordsInjectionToken).promise()).map(
    (record) => record.skippedMigrationOrderNumbers,
  );

beforeEach(async () => {
  ran = [];
  userData = await createTemporaryFolder();
});

it("runs each once, in order, however many processes ask for it", async () => {
  const { main, openWindow, close } = await start();
  const windows = [await openWindow(), await openWindow()];

  // All three processes ask at the same time, with the numbers out of order. Whoever comes first
  // must do the work, and the others must find it done.
  await Promise.all(
    [main, ...windows.map(({ window }) => window)].map((di) =>
      migrate(di, [2, 3, 1], async (orderNumber) => {
        ran.push(`${orderNumber} begins`);
        // These pauses give another process the chance to cut in; if it did, its lines would land
        // between "begins" and "ends".
        await setImmediate();
        await setImmediate();
        ran.push(`${orderNumber} ends`);
      }),
    ),
  );
  await close();
  const next = await start();
  // After the restart, a line with "again" would show that the applied migrations had been
  // forgotten.
  await migrate(next.main, [1, 2, 3], (orderNumber) => ran.push(`${orderNumber} again`));

  expect(ran).toEqual(
    [1, 2, 3].flatMap((orderNumber) => [`${orderNumber} begins`, `${orderNumber} ends`]),
  );
  expect(await getSkipped(next.main)).toEqual([]);
});

it("never runs what comes after one that failed", async () => {
  const { main, logged } = await start();

  await migrate(main, [1, 2, 3], (orderNumber) => {
    ran.push(String(orderNumber));

    if (orderNumber === 2) {
      throw new Error("no such file");
    }
  });

  expect(ran).toEqual(["1", "2"]);
  // The one that failed counts as skipped along with all that follow it.
  expect(await getSkipped(main)).toEqual([[2, 3]]);
  expect(logged).toEqual(["Migration #2 for (some-migrations) failed: no such file"]);
});

it("runs none when their order is unclear, and lets others have their turn", async () => {
  const { main, openWindow, logged } = await start();

  await migrate(main, [1, 5, 5], (orderNumber) => ran.push(String(orderNumber)));

  // Not even 1 runs, though its number is unique.
  expect(ran).toEqual([]);
  expect(logged).toEqual([
    'Unexpected error during migrations for (some-migrations): Cannot run migrations for (some-migrations), the migrations "migration-1", "migration-2" have conflicting orderNumbers of 5',
  ]);

  // This would wait for good if the refused attempt above still held the lock.
  await migrate((await openWindow()).window, [1], (orderNumber) => ran.push(String(orderNumber)));
  expect(ran).toEqual(["1"]);
});

describe("after a crash", () => {
  // Writes the two states that migrating leaves behind, as they would be after a crash: `begun` is
  // the last migration that started, `ended` are those that finished.
  const crashAt = async (main: Container, begun: number, ended: readonly number[]) => {
    const getState = <State extends PersistableState>(name: string, state: State) =>
      main
        .inject(getPersistedInjectionToken)(["migrations", "some-migrations", name], state)
        .promise();
    const poisoned = await getState("poisoned", observable.box<unknown>(false, { deep: false }));
    const applied = await getState(
      "applied-migrations",
      observable.set<number>([], { deep: false }),
    );

    runInAction(() => {
      poisoned.set(begun);
      applied.replace(ended);
    });
  };

  it("goes on with the next one when the last had ended", async () => {
    const { main } = await start();
    // Migration 1 is in both, so nothing was cut off and 2 can follow.
    await crashAt(main, 1, [1]);

    await migrate(main, [1, 2], (orderNumber) => ran.push(String(orderNumber)));

    expect(ran).toEqual(["2"]);
  });

  it("begins again with the one that was cut off when it is allowed to", async () => {
    const { main } = await start();
    // Migration 2 had begun but not ended, so it needs the permission given below to run again.
    await crashAt(main, 2, [1]);
    const allow = await main.inject(clearPoisonedStateInjectionToken, someMigrationInjectionToken);

    allow();
    await migrate(main, [1, 2], (orderNumber) => ran.push(String(orderNumber)));

    expect(ran).toEqual(["2"]);
  });
});

it.each(["applied-migrations", "poisoned"])(
  "runs none again when it can't be read which ones have run: %s",
  async (name) => {
    const { main, close } = await start();
    await migrate(main, [1], () => ran.push("1"));
    await close();
    const folder = join(userData, "persisted-state");

    for (const file of await readdir(folder)) {
      const path = join(folder, file);

      // A file holds its storage key, so the name in quotes finds the right one.
      if ((await readFile(path, "utf8")).includes(`"${name}"`)) {
        await writeFile(path, "");
      }
    }

    // The second start shows that the doubt outlasts the first, which has already dealt with the
    // emptied file.
    for (const _start of [1, 2]) {
      const next = await start();
      await migrate(next.main, [1, 2], (orderNumber) => ran.push(String(orderNumber)));
      // With "poisoned" lost it is still known that 1 was applied, so just 2 is skipped. With the
      // applied ones lost, 1 is in doubt as well.
      expect(await getSkipped(next.main)).toEqual([name === "poisoned" ? [2] : [1, 2]]);
      await next.close();
    }

    expect(ran).toEqual(["1"]);
  },
);

it("goes on without those that a window took with it", async () => {
  const { main, openWindow, logged } = await start();
  const { window, closePage } = await openWindow();

  // Not awaited, as migration 2 never ends.
  void migrate(window, [1, 2, 3], (orderNumber) => {
    ran.push(String(orderNumber));

    if (orderNumber === 2) {
      closePage();

      return new Promise(() => {});
    }
  });
  // The window must have begun 2 and be closing before main asks; else main could be the one to
  // run them.
  await expect.poll(() => ran).toEqual(["1", "2"]);
  await migrate(main, [1, 2, 3], (orderNumber) => ran.push(`${orderNumber} again`));

  expect(ran).toEqual(["1", "2"]);
  expect(await getSkipped(main)).toEqual([[2, 3]]);
  expect(logged.at(-1)).toContain("Skipping 2 unapplied migration(s)");
});
