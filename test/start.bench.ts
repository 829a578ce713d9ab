import { spawn } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { test } from "vitest";
import { findBrowser } from "#desktop/main/browser/find-browser.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay } from "./display.ts";

const staticPage = "data:text/html,<title>Static page</title><p>Up for 0 s</p>";

/** Long after the first paint, so that asking for it does not slow it down. */
const settled = 2_000;

test("start to first paint", { timeout: 120_000 }, async ({ bench }) => {
  const display = await startDisplay();

  const timeToFirstPaint = async (command: (userDataFolder: string) => readonly string[]) => {
    const userDataFolder = await mkdtemp(join(tmpdir(), "ostrel-bench-"));
    const [program = "", ...parameters] = command(userDataFolder);
    const start = Date.now();
    const child = spawn(program, [...parameters, "--remote-debugging-port=0"], {
      env: display.environment,
      stdio: "ignore",
    });
    await setTimeout(settled);

    const page = await connectAsUser(userDataFolder);
    const paintedAt = await page.evaluate(
      () =>
        performance.timeOrigin +
        (performance.getEntriesByName("first-paint")[0]?.startTime ?? Number.NaN),
    );

    const ended = new Promise((resolve) => child.once("exit", resolve));
    child.kill();
    await ended;
    await rm(userDataFolder, { recursive: true, force: true, maxRetries: 10 });

    return { overriddenDuration: paintedAt - start };
  };

  await bench.compare(
    bench("the application", () =>
      timeToFirstPaint((folder) => [
        process.execPath,
        "static/build/start-main.cjs",
        `--user-data-dir=${folder}`,
      ]),
    ),
    bench("bare Chromium with a static page", () =>
      timeToFirstPaint((folder) => [
        findBrowser(),
        ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
        "--no-first-run",
        "--test-type",
        `--user-data-dir=${join(folder, "Browser")}`,
        `--app=${staticPage}`,
      ]),
    ),
    { iterations: 7, time: 0, warmupIterations: 1, warmupTime: 0 },
  );

  await display.stop();
});
