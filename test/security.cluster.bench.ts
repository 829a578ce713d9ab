/*
 * Measures how evenly the list of images is painted while it scrolls, once with nothing arriving
 * and once with 1,000 vulnerability reports being created. 200 pods give the list its rows, and
 * reports 0 to 199 name the very images of these pods. Both benchmarks go through `scroll`, which
 * times the frames and sends the reports side by side. They share one page, one mutex and the
 * counter `sent`.
 */
import { setTimeout } from "node:timers/promises";
import { Mutex, mean, range } from "es-toolkit";
import { test } from "vitest";
import { serveKinds } from "./cluster/serve-kinds.ts";
import { startCluster, type TestCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";
import { timeFrames } from "./time-painting.ts";

const group = "aquasecurity.github.io";
const registry = "registry.example.com";

/** As large as that of an image that nobody has renewed for years. */
const getReport = (index: number) => ({
  apiVersion: `${group}/v1alpha1`,
  kind: "VulnerabilityReport",
  metadata: { name: `report-${index}` },
  report: {
    registry: { server: registry },
    artifact: { repository: `some/image-${index}`, tag: "1.2.3" },
    summary: { criticalCount: 2, highCount: 4 },
    vulnerabilities: range(400).map((number) => ({
      vulnerabilityID: `CVE-2026-${number}`,
      severity: ["CRITICAL", "HIGH", "MEDIUM", "LOW"][number % 4],
      title: "Remote code execution in a handshake",
      resource: `package-${number}`,
      installedVersion: "3.0.1",
      fixedVersion: "3.0.16",
      primaryLink: `https://advisories.example.com/CVE-2026-${number}`,
      description: "Some text. ".repeat(40),
    })),
  },
});

/** Creates 100 reports every second, from the one of this number on. */
const sendReports = async (cluster: TestCluster, first: number, count: number) => {
  // A round creates ten reports and lasts at least 100 ms, so 1,000 reports take 100 rounds and no
  // less than 10 s. A count of 0 ends the loop at once.
  for (let next = first; next < first + count; next += 10) {
    await Promise.all([
      ...range(next, next + 10).map((index) => cluster.create(getReport(index))),
      setTimeout(100),
    ]);
  }
};

test("scrolling the images while reports arrive", { timeout: 600_000 }, async ({ bench }) => {
  const cluster = await startCluster();
  await serveKinds(cluster, [group, "v1alpha1"], "VulnerabilityReport");
  await Promise.all(
    range(200).map((index) =>
      cluster.create({
        apiVersion: "v1",
        kind: "Pod",
        metadata: { name: `pod-${index}` },
        spec: {
          schedulerName: "none",
          containers: [{ name: "main", image: `${registry}/some/image-${index}:1.2.3` }],
        },
      }),
    ),
  );
  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });

  for (const name of ["road", "Security Center", "Images"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  // Between 200 and 209 items will do, so a few images beside those of the pods do no harm.
  await page.getByText(/^20\d items/).waitFor();
  // Both are begun beside each other.
  const mutex = new Mutex();
  let sent = 0;

  const scroll = async (count: number) => {
    await mutex.acquire();
    const [frames] = await Promise.all([
      timeFrames(page, 10_000),
      sendReports(cluster, sent, count),
    ]);
    // The next run starts after the names already taken: a second run of 1,000 begins with
    // `report-1000`.
    sent += count;
    mutex.release();

    console.log(count, frames.length / 10, frames.slice(-8).map(Math.round).join());
    // The mean time of a frame takes the place of the run's own duration, which says nothing about
    // smoothness.
    return { overriddenDuration: mean(frames as number[]) };
  };

  await bench.compare(
    bench("nothing arrives", () => scroll(0)),
    bench("1,000 reports of 300 kB arrive", () => scroll(1_000)),
    { iterations: 3, time: 0, warmupIterations: 0, warmupTime: 0 },
  );

  await close();
  await cluster.stop();
});
