import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";
import { startProcesses } from "./processes.fixture.ts";

/** A folder for the data of one test. */
export const createUserData = async (): Promise<string> => {
  const userData = await mkdtemp(join(tmpdir(), "ostrel-state-"));
  onTestFinished(() => rm(userData, { recursive: true }));

  return userData;
};

/** As `startProcesses`. They are closed with the test at the latest. */
export const startInTest: typeof startProcesses = async (options) => {
  const processes = await startProcesses(options);
  onTestFinished(processes.close);

  return processes;
};
