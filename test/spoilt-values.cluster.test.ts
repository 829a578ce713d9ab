/*
 * Opens the application once so that it stores its state, spoils the stored files while it is
 * closed, and opens it again on the same home. The window must still lead to the namespaces and
 * must name the damaged settings file.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

it("opens its window whatever has become of the values that it keeps", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const before = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });

  for (const name of ["road", "Namespaces"]) {
    await before.page.getByRole("treeitem", { name, exact: true }).click();
  }

  await before.page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  // Closed before the files are touched, so that the running application cannot write over them.
  await before.close();

  const folder = join(home, "user-data", "persisted-state");
  // Each entry is sound JSON of the outer form its type has, with contents nobody expects. Maps
  // keep their keys: `[["a", 1]]` becomes `[["a", { "odd": 5 }]]`.
  const odd: Readonly<Record<string, (value: never) => unknown>> = {
    "observable-box": () => ({ odd: [null] }),
    "observable-array": () => [5, null, {}],
    "observable-map": (entries: readonly [unknown, unknown][]) =>
      entries.map(([name]) => [name, { odd: 5 }]),
    "observable-set": () => [{}, null],
  };
  const names = await readdir(folder);

  for (const name of names) {
    const path = join(folder, name);
    const stored = JSON.parse(await readFile(path, "utf8"));

    // Else the tab would not be there whose data is spoilt.
    if (stored.storageKey[0] !== "main-view") {
      // A type not listed above gives undefined, which `JSON.stringify` leaves out, so that file
      // ends up without a value.
      const value = odd[stored.type]?.(stored.value as never);
      await writeFile(path, JSON.stringify({ ...stored, value }));
    }
  }

  const settings = join(home, "user-data", "ostrel-cluster-store.json");
  // Cut off in the middle, so that parsing it fails.
  await writeFile(settings, '{"clusters": [');
  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByRole("treeitem", { name: "road", exact: true }).click();
  await page.getByRole("treeitem", { name: "Namespaces", exact: true }).click();
  await page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  await page.getByText(`${settings} was damaged`).waitFor();

  // Guards the test itself: with an empty folder nothing would have been spoilt, and all of the
  // above would pass.
  expect(names.length).toBeGreaterThan(3);
});
