import { writeSync } from "node:fs";
import { setTimeout } from "node:timers/promises";
import { getMigratingFeature } from "./migrations.fixture.ts";
import { startProcesses } from "./processes.fixture.ts";

// Runs slow migrations in a window, and tells which have begun, until somebody kills it.

const migrate = async (orderNumber: number) => {
  writeSync(1, `${orderNumber}\n`);
  await setTimeout(Math.random() * 50);
};

const { openWindow } = await startProcesses({
  userData: process.argv[2] ?? "",
  windowFeatures: [getMigratingFeature([1, 2, 3], migrate)],
  hasOwnProcess: true,
});
await openWindow();
await setTimeout(1_000);
