/*
 * Compares how long a shell takes to print a 50 MB file in the application's terminal and in
 * xterm. Both run the same command, which writes its own elapsed time to a file, and that time is
 * handed to the benchmark, so typing and opening a window do not count.
 */
import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { promisify } from "node:util";
import { test } from "vitest";
import { startStandIn } from "./cluster/stand-in/start-stand-in.ts";
import { openApplication } from "./open-application.ts";

test("50 MB of output: at most twice as long as in xterm", {
  timeout: 300_000,
}, async ({ bench }) => {
  const folder = await mkdtemp(join(tmpdir(), "terminal-bench-"));
  const output = join(folder, "output");
  const duration = join(folder, "duration");
  const line = "GET /orders/1042 200 12 ms, and some more words for the width of a terminal\n";
  // The line has 76 bytes, so it is repeated 657,895 times, which gives 50,000,020 bytes.
  await writeFile(output, line.repeat(Math.ceil(50_000_000 / line.length)));
  // TIMEFORMAT belongs to bash, and %R leaves just the elapsed seconds. The braces let the
  // redirection catch what time reports.
  const command = `TIMEFORMAT=%R; { time cat ${output}; } 2> ${duration}`;

  const readDuration = async () => {
    const seconds = Number(await readFile(duration, "utf8"));
    // Without this the next round would find the old time and not wait for its own.
    await rm(duration);

    return { overriddenDuration: seconds * 1_000 };
  };

  const cluster = await startStandIn();
  const { page, display, close } = await openApplication({
    kubeconfig: cluster.kubeconfig,
    environment: { SHELL: "/bin/bash" },
  });

  for (const name of ["stand-in", "Nodes"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  await page.getByLabel("Dock").getByRole("button", { name: "New tab" }).click();
  await page.getByRole("menuitem", { name: "Terminal session" }).click();
  await page.locator(".xterm-screen").waitFor();
  await setTimeout(3_000);

  await bench.compare(
    bench("the application", async () => {
      await page.keyboard.type(`${command}\n`);

      // The shell creates the file before cat ends, so an empty file counts as unfinished, like a
      // missing one.
      while (!(await readFile(duration, "utf8").catch(() => ""))) {
        await setTimeout(50);
      }

      return readDuration();
    }),
    bench("xterm", async () => {
      await promisify(execFile)("xterm", ["-e", "bash", "-c", command], {
        env: { ...process.env, ...display.environment },
      });

      return readDuration();
    }),
    { iterations: 3, time: 0, warmupIterations: 0, warmupTime: 0 },
  );

  await close();
  await cluster.stop();
  await rm(folder, { recursive: true });
});
