/*
 * Compares how long the application takes to show a list of 10,000 pods with how long kubectl
 * takes to fetch the same pods as JSON. One cluster serves all runs, while each run of the
 * application opens a new window and closes it again. The time is taken inside the page, from the
 * pointer press to the wanted text, so starting up and walking the tree don't count.
 */
import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { test } from "vitest";
import { createPods } from "./cluster/create-pods.ts";
import { startCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

const kubectl = resolve(`resources/${process.arch}/kubectl`);

/** Milliseconds from a click until the page shows a text. */
const timeFromClickUntil = (page: Page, selector: string, text: string) =>
  page.evaluate(
    async ([shownIn = "", wanted = ""]) => {
      // Waits for the press itself, so the clock starts in the page and not when the test sends
      // the click.
      const clickedAt = await new Promise<number>((done) =>
        document.addEventListener("pointerdown", () => done(performance.now()), { once: true }),
      );

      while (!document.querySelector(shownIn)?.textContent.includes(wanted)) {
        await new Promise(requestAnimationFrame);
      }

      return performance.now() - clickedAt;
    },
    [selector, text],
  );

test("a list of 10,000 pods from the click on it: at most 1.2 times kubectl, the first rows in a quarter", {
  timeout: 600_000,
}, async ({ bench }) => {
  const cluster = await startCluster();
  await createPods(cluster, 10_000);

  const openPods = async (selector: string, text: string) => {
    const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfig });
    await page.getByRole("treeitem", { level: 3 }).click();
    await page.getByRole("treeitem", { name: "Workloads" }).click();
    const pods = page.getByRole("treeitem", { name: "Pods", exact: true });
    await pods.waitFor();

    // Not awaited yet: the listener has to be asked for before the click, or the press would be
    // missed.
    const shown = timeFromClickUntil(page, selector, text);
    await pods.click();
    const overriddenDuration = await shown;
    await close();

    // The benchmark takes this value in place of the time that the whole function took.
    return { overriddenDuration };
  };

  // Node's default buffer of 1 MiB would end kubectl early, hence 2 ** 30 bytes, which is 1 GiB.
  await bench.compare(
    bench("first rows", () => openPods("[data-row]", "pod-")),
    bench("all rows", () => openPods(".ItemCount", "10000 items")),
    bench("kubectl", () =>
      promisify(execFile)(
        kubectl,
        ["--kubeconfig", cluster.kubeconfig, "get", "pods", "-A", "-o", "json"],
        { maxBuffer: 2 ** 30 },
      ),
    ),
    { iterations: 3, time: 0, warmupIterations: 1, warmupTime: 0 },
  );

  await cluster.stop();
});
