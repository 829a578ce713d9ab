import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { onTestFinished } from "vitest";

/** Makes an empty folder, which is removed with all that is in it once the test has finished. What still writes there may end. */
export const createTemporaryFolder = async (parent = tmpdir()): Promise<string> => {
  const folder = await mkdtemp(join(parent, "ostrel-test-"));
  onTestFinished(() => rm(folder, { recursive: true, maxRetries: 10 }));

  return folder;
};
