import { onTestFinished } from "vitest";
import { startProcesses } from "./processes.fixture.ts";

/** As `startProcesses`. They are closed with the test at the latest. */
export const startInTest: typeof startProcesses = async (options) => {
  const processes = await startProcesses(options);
  onTestFinished(processes.close);

  return processes;
};
