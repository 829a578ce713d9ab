import { mkdir, readdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { removeOldLogsInjectable } from "./old-logs.ts";

it("removes the logs of runs that began more than 30 days ago, and nothing else", async () => {
  const folder = await createTemporaryFolder();
  const dayMs = 24 * 60 * 60_000;
  const [recent = "", old = ""] = [29, 31].map((days) =>
    new Date(Date.now() - days * dayMs).toISOString().replaceAll(":", "-"),
  );

  for (const name of [recent, old, "notes"]) {
    await mkdir(join(folder, name));
    await writeFile(join(folder, name, "ostrel-main.log"), "");
  }

  const di = createContainer("main");
  di.register(removeOldLogsInjectable);
  substitute(di, directoryForLogsInjectionToken, Promise.resolve(folder));
  await di.inject(removeOldLogsInjectable).run();

  expect(new Set(await readdir(folder))).toEqual(new Set([recent, "notes"]));
});
