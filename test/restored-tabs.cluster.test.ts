import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("says what keeps a tab of the last run from its cluster, and fills it once nothing does", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);

  const before = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });

  for (const name of ["road", "Namespaces"]) {
    await before.page.getByRole("treeitem", { name, exact: true }).click();
  }

  await before.page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  await before.close();
  cluster.goDown();

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("Ostrel could not connect to road.").waitFor();
  cluster.comeBack();
  await page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
});
