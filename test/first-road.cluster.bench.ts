/*
 * Measures how long users wait for a list of 10,000 pods, with `kubectl` as the yardstick, and how
 * quickly the list reacts while its pods keep changing. All benchmarks share one cluster, filled
 * once before them. Times are taken in the page, from an action until the wanted text is painted,
 * so opening the application doesn't count.
 */
import { execFile } from "node:child_process";
import { resolve } from "node:path";
import { promisify } from "node:util";
import { afterAll, beforeAll, test } from "vitest";
import { changePods, createPods } from "./cluster/create-pods.ts";
import { startCluster, type TestCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";
import { timeFrames, timeUntilPainted } from "./time-painting.ts";

// How soon users see 10,000 pods, and what they do with them. With `TEST_CLUSTER` on a real cluster, too:
// `npm run bench -- first-road`

const kubectl = resolve(`resources/${process.arch}/kubectl`);
const podCount = 10_000;
/**
 * In milliseconds, so ten minutes, for filling the cluster as well as for each test.
 */
const timeout = 600_000;

let cluster: TestCluster;
beforeAll(async () => {
  cluster = await startCluster();
  await createPods(cluster, podCount);
}, timeout);
afterAll(() => cluster.stop());

/**
 * Fits 10,000 to 10,999, such as "10012 items", as a cluster may run pods of its own beside the
 * created ones. "9999 items" doesn't fit, so a list that is still filling isn't taken for
 * complete.
 */
const allItems = /^10\d{3} items/;

const openWorkloads = async () => {
  const application = await openApplication({ kubeconfig: cluster.kubeconfig });
  const { page } = application;
  await page.getByRole("treeitem", { level: 3 }).last().click();
  await page.getByRole("treeitem", { name: "Workloads" }).click();
  const pods = page.getByRole("treeitem", { name: "Pods", exact: true });
  await pods.waitFor();

  // Hands over the click without doing it, so that the time can begin with it.
  return { ...application, openPods: () => pods.click() };
};

test("the list from the click on it, beside `kubectl get pods`: all rows in 0.35 times its time", {
  timeout,
}, async ({ bench }) => {
  // Opens the application anew for every run, as a list opened before could already have its rows.
  const open = async (selector: string, wanted: RegExp) => {
    const { page, openPods, close } = await openWorkloads();
    const duration = await timeUntilPainted(page, openPods, selector, wanted);
    await close();

    return duration;
  };

  // `maxBuffer` is raised to 1 GiB because `execFile` ends a program that prints more than its
  // default of 1 MiB.
  await bench.compare(
    bench("first rows", () => open("[data-row]", /./)),
    bench("all rows", () => open(".ItemCount", allItems)),
    bench("kubectl", () =>
      promisify(execFile)(kubectl, ["--kubeconfig", cluster.kubeconfig, "get", "pods", "-A"], {
        maxBuffer: 2 ** 30,
      }),
    ),
    { iterations: 3, time: 0, warmupIterations: 1, warmupTime: 0 },
  );
});

test("work in it while 100 pods change every second", { timeout }, async ({ bench }) => {
  const stopChanging = changePods(cluster, podCount, 100);
  const { page, openPods, close } = await openWorkloads();
  await timeUntilPainted(page, openPods, ".ItemCount", allItems);
  const search = page.getByPlaceholder("Search to filter...");
  // Shared by the benchmarks and raised in each run, so that no run repeats the action just before
  // it.
  let turn = 0;

  await bench.compare(
    bench("a key in the search: within 50 ms", async () => {
      // Back to the same beginning before the clock starts. In turn 13 the key is "3", and the
      // time ends when the field shows "-3".
      await search.fill("pod-");
      turn += 1;
      const key = String(turn % 10);

      return timeUntilPainted(
        page,
        () => page.keyboard.press(key),
        ".ListSearch input",
        new RegExp(`-${key}`),
      );
    }),
    bench("sorting: within 100 ms", async () => {
      await search.fill("");
      turn += 1;
      // Alternates, so each click goes to the column that isn't sorted yet: turn 15 takes the
      // name, turn 16 the age. The time ends when that head has `aria-sort`.
      const column = turn % 2 ? "name" : "age";
      const head = `[role=columnheader][data-column-id=${column}]`;

      return timeUntilPainted(
        page,
        () => page.click(head, { position: { x: 12, y: 12 } }),
        `${head}[aria-sort]`,
        /./,
      );
    }),
    bench("details: within 100 ms", async () => {
      turn += 1;
      // Goes through the rows with index 5 to 9: turn 28 gives 5 + 3 = 8. Two runs in a row never
      // want the same one, so details left from the last run can't pass for the new ones.
      const row = page.locator("[data-row]").nth(5 + (turn % 5));
      const name = await row.locator("[data-column-id=name]").textContent();

      return timeUntilPainted(
        page,
        () => row.click({ position: { x: 80, y: 10 } }),
        "[data-testid=details-panel]",
        new RegExp(`Pod: ${name}.*QoS Class`),
      );
    }),
    bench("a frame while scrolling: within 16 ms", async () => {
      await page.keyboard.press("Escape");

      const frames = await timeFrames(page, 2_000);

      // Takes the frame at 95% of the list, such as index 118 of 125, rather than the mean, which
      // would hide single slow frames.
      return { overriddenDuration: frames[Math.floor(frames.length * 0.95)] as number };
    }),
    { iterations: 12, time: 0, warmupIterations: 2, warmupTime: 0 },
  );

  // Changes go on until here, so that all of the measurements are made under the same load.
  stopChanging();
  await close();
});
