import { setImmediate } from "node:timers/promises";
import { beforeEach, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { recoveryRecordsInjectionToken } from "#storage/persisted-state/migrations/contracts.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { migrate } from "./migrations.fixture.ts";
import { startInTest } from "./start-in-test.fixture.ts";

let userData: string;
let ran: string[];

const start = () => startInTest({ userData, features: [migrationsFeature] });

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

  await Promise.all(
    [main, ...windows.map(({ window }) => window)].map((di) =>
      migrate(di, [2, 3, 1], async (orderNumber) => {
        ran.push(`${orderNumber} begins`);
        await setImmediate();
        await setImmediate();
        ran.push(`${orderNumber} ends`);
      }),
    ),
  );
  await close();
  const next = await start();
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
  expect(await getSkipped(main)).toEqual([[2, 3]]);
  expect(logged).toEqual(["Migration #2 for (some-migrations) failed: no such file"]);
});

it("runs none when their order is unclear", async () => {
  const { main, logged } = await start();

  await migrate(main, [1, 5, 5], (orderNumber) => ran.push(String(orderNumber)));

  expect(ran).toEqual([]);
  expect(logged).toEqual([
    'Unexpected error during migrations for (some-migrations): Cannot run migrations for (some-migrations), the migrations "migration-1", "migration-2" have conflicting orderNumbers of 5',
  ]);
});

it("goes on without those that a window took with it", async () => {
  const { main, openWindow, logged } = await start();
  const { window, closePage } = await openWindow();

  void migrate(window, [1, 2, 3], (orderNumber) => {
    ran.push(String(orderNumber));

    if (orderNumber === 2) {
      closePage();

      return new Promise(() => {});
    }
  });
  await expect.poll(() => ran).toEqual(["1", "2"]);
  await migrate(main, [1, 2, 3], (orderNumber) => ran.push(`${orderNumber} again`));

  expect(ran).toEqual(["1", "2"]);
  expect(await getSkipped(main)).toEqual([[2, 3]]);
  expect(logged.at(-1)).toContain("Skipping 2 unapplied migration(s)");
});
