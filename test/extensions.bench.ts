/*
 * Measures how much 20 installed extensions of 200 files delay the start of the application,
 * compared with a home that has none. Each run opens the application, lets a function in the page
 * wait for a certain moment, and reports the time that this function returns in place of the one
 * measured outside. The homes are filled once and used again by all runs.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Mutex } from "es-toolkit";
import { test } from "vitest";
import { keepInstalledExtensions } from "./installed-extensions.ts";
import { openApplication } from "./open-application.ts";

const numberOfExtensions = 20;
const numberOfFiles = 200;

/** Installs extensions that are not bundled: each file imports the next one. */
const installMany = async (home: string) => {
  const names = Array.from({ length: numberOfExtensions }, (_, index) => `extension-${index}`);

  for (const name of names) {
    await mkdir(join(home, name));
    await writeFile(
      join(home, name, "package.json"),
      JSON.stringify({ name, version: "1.0.0", main: "0.js" }),
    );
    // `0.js` is the main file and requires `1.js`, and so on up to `199.js`, the only one with a
    // feature. Loading an extension thus takes all 200 files, and its mark is set when the feature
    // is registered.
    await Promise.all(
      Array.from({ length: numberOfFiles }, (_, index) =>
        writeFile(
          join(home, name, `${index}.js`),
          index + 1 < numberOfFiles
            ? `module.exports = require("./${index + 1}");`
            : `const { getFeature } = require("@k8sostrel/feature-core");
               exports.feature = getFeature({ id: "${name}", register: () => performance.mark("extension") });`,
        ),
      ),
    );
  }

  await keepInstalledExtensions(
    home,
    names.map((name) => join(home, name, "package.json")),
  );
};

test("start with many extensions", { timeout: 300_000 }, async ({ bench }) => {
  const homes = await Promise.all([1, 2].map(() => mkdtemp(join(tmpdir(), "ostrel-bench-"))));
  const [without = "", withExtensions = ""] = homes;
  await installMany(withExtensions);

  // Starts are begun beside each other, and the application runs once in a home.
  const mutex = new Mutex();

  /** From when the page begins until its first view is there, or until the last extension runs. */
  const start = async (home: string, getEnd: () => Promise<number>) => {
    await mutex.acquire();
    const { page, close } = await openApplication({ home });
    // The function is sent to the page as source text, so it can't use constants of this module.
    // Its clock, `performance.now()`, begins with the page, which leaves out waiting for the mutex
    // and starting the process.
    const overriddenDuration = await page.evaluate(getEnd);
    await close();
    mutex.release();

    return { overriddenDuration };
  };

  const untilUsable = async () => {
    while (!document.querySelector('[role="tree"]')) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }

    return performance.now();
  };

  const untilAllRun = async () => {
    // The 20 has to be kept equal to `numberOfExtensions`, which isn't visible in the page. With
    // more extensions it would stop too early, with fewer it would wait forever.
    while (performance.getEntriesByName("extension").length < 20) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }

    return performance.getEntriesByName("extension").at(-1)?.startTime ?? 0;
  };

  // One start in each home goes unmeasured, so that what happens only at the first start there
  // doesn't count.
  await start(without, untilUsable);
  await start(withExtensions, untilAllRun);
  await bench.compare(
    bench("usable without extensions", () => start(without, untilUsable)),
    bench("usable with 20 extensions of 200 files", () => start(withExtensions, untilUsable)),
    bench("all of them run", () => start(withExtensions, untilAllRun)),
    { iterations: 5, time: 0, warmup: false },
  );

  await Promise.all(
    homes.map((home) => rm(home, { recursive: true, force: true, maxRetries: 10 })),
  );
});
