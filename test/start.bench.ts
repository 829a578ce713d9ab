import { spawn } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { Mutex } from "es-toolkit";
import { test } from "vitest";
import { findBrowser } from "#desktop/main/browser/find-browser.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay } from "./display.ts";

const staticPage = "data:text/html,<title>Static page</title><p>Up for 0 s</p>";

/** Long after the first paint, so that asking for it does not slow it down. */
const settled = 2_000;

/** By then main has kept what the engine compiled of it. */
const compiledIsKept = 12_000;

test("start to first paint", { timeout: 120_000 }, async ({ bench }) => {
  const display = await startDisplay();

  // Starts are begun beside each other, and the application runs once in a folder.
  const mutex = new Mutex();
  const createFolder = () => mkdtemp(join(tmpdir(), "ostrel-bench-"));
  const folderOfApplication = await createFolder();

  const timeToFirstPaint = async (
    userDataFolder: string,
    [program = "", ...parameters]: readonly string[],
    duration = settled,
  ) => {
    await mutex.acquire();
    const start = Date.now();
    const child = spawn(program, [...parameters, "--remote-debugging-port=0"], {
      env: display.environment,
      stdio: "ignore",
    });
    await setTimeout(duration);

    const page = await connectAsUser(userDataFolder);
    const paintedAt = await page.evaluate(
      () =>
        performance.timeOrigin +
        (performance.getEntriesByName("first-paint")[0]?.startTime ?? Number.NaN),
    );

    const ended = new Promise((resolve) => child.once("exit", resolve));
    child.kill();
    await ended;
    mutex.release();

    return { overriddenDuration: paintedAt - start };
  };

  const startApplication = (duration?: number) =>
    timeToFirstPaint(
      folderOfApplication,
      [process.execPath, "static/build/start-main.cjs", `--user-data-dir=${folderOfApplication}`],
      duration,
    );

  // From the third start on, the browser has the scripts of windows compiled, too.
  await startApplication(compiledIsKept);
  await startApplication();

  await bench.compare(
    bench("the application", () => startApplication()),
    bench("bare Chromium with a static page", async () => {
      const folder = await createFolder();
      const time = await timeToFirstPaint(folder, [
        findBrowser(),
        ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
        "--no-first-run",
        "--test-type",
        `--user-data-dir=${join(folder, "Browser")}`,
        `--app=${staticPage}`,
      ]);
      await rm(folder, { recursive: true, force: true, maxRetries: 10 });

      return time;
    }),
    { iterations: 7, time: 0, warmup: false },
  );

  await display.stop();
  await rm(folderOfApplication, { recursive: true, force: true, maxRetries: 10 });
});
