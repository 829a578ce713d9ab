/*
 * Runs main and a window together on a real file in a temporary folder, to check what preferences
 * look like after a round trip. The first test is about reading and rewriting the file, the second
 * about changes travelling between the processes and into the file. Whatever crosses a process or
 * reaches the disk is polled for, as it arrives some time after the change.
 */
import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { runInAction } from "mobx";
import { expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import {
  clusterAppearanceImageInjectionToken,
  clusterDisplayNameInjectionToken,
  setClusterAppearanceColourInjectionToken,
} from "#kube/clusters/appearance/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { clusterVersionInjectionToken } from "../contracts.ts";
import { clusterCommonFeature } from "../feature.ts";
import {
  clusterAccessibleNamespacesPreferencesInjectionToken,
  clusterHttpsProxyPreferenceInjectionToken,
  clusterPrometheusPreferencesInjectionToken,
  metricsSourceUserPreferenceInjectionToken,
} from "./contracts.ts";

/**
 * Already in the current form, so it must come back from the file exactly as it is here.
 */
const full = {
  id: "full",
  preferences: {
    defaultNamespace: "shop",
    clusterName: "Production",
    hiddenMetrics: ["Pod"],
    httpsProxy: "http://proxy:8080",
    icon: { type: "image", image: "data:image/png;base64,AA==" },
    imagePullSecret: "pull",
    nodeShellImage: "busybox",
    prometheus: { namespace: "monitoring", service: "prometheus", port: 9090 },
    prometheusProvider: { type: "operator" },
    terminalCWD: "/home",
    metricsSource: "none",
  },
  metadata: [
    ["version", "v1.31.9"],
    ["nodeTypes", { small: 3 }],
  ],
  accessibleNamespaces: ["shop", "till"],
  labels: { team: "blue" },
};

/**
 * Each test gets its own folder, and the file is written before the processes start, so that they
 * find it when they load.
 */
const start = async (clusters: readonly unknown[]) => {
  const folder = await createTemporaryFolder();
  const file = join(folder, "ostrel-cluster-store.json");
  await writeFile(file, JSON.stringify({ clusters }));

  const processes = await connectClusterProcesses({
    folder,
    main: [clusterCommonFeature],
    window: [clusterCommonFeature],
  });

  return {
    ...processes,
    // Reads the disk anew at each call, so that polling sees what was really written and not what
    // is in memory.
    readClusters: async () => JSON.parse(await readFile(file, "utf8")).clusters,
  };
};

it("keeps everything about a cluster, also what this version can't read", async () => {
  const icon = "data:image/png;base64,BB==";
  // The first has no id, and the second has Prometheus settings with a port but neither namespace
  // nor service.
  const refused = [{ name: "without id" }, { id: "odd", preferences: { prometheus: { port: 1 } } }];
  const { main, readClusters } = await start([
    ...refused,
    full,
    { id: "old", server: "https://old", preferences: { icon, hologram: true } },
    { id: "kind-only", preferences: { prometheusProvider: { type: "helm" } } },
    { id: "empty", preferences: {} },
  ]);

  // The refused entries led the input and come last here, unchanged, so this can pass only once
  // the file has been rewritten. The entry "old" gets its icon from a bare string turned into an
  // object, and isn't expected to keep its server or hologram. Empty preferences are left out
  // altogether.
  await expect
    .poll(readClusters)
    .toEqual([
      full,
      { id: "old", preferences: { icon: { type: "image", image: icon } } },
      { id: "kind-only", preferences: { prometheusProvider: { type: "helm" } } },
      { id: "empty" },
      ...refused,
    ]);

  // The version comes from the pairs in the metadata, not from the preferences.
  expect(main.inject(clusterVersionInjectionToken, "full").get()).toBe("v1.31.9");
  expect(main.inject(metricsSourceUserPreferenceInjectionToken, "full").isNone()).toBe(true);
  // A provider without settings still yields its kind, so the choice isn't lost.
  expect(main.inject(clusterPrometheusPreferencesInjectionToken, "kind-only").get()).toEqual({
    kind: "helm",
    settings: undefined,
  });
});

it("is the same in main and in windows, whoever changes it", async () => {
  const { main, window, readClusters } = await start([full]);
  // Works on either container, so both processes are held to the same expectations. The set is
  // spread into an array to compare it with a plain list.
  const read = (di: Container) => ({
    name: di.inject(clusterDisplayNameInjectionToken, "full").get(),
    image: di.inject(clusterAppearanceImageInjectionToken, "full").get(),
    httpsProxy: di.inject(clusterHttpsProxyPreferenceInjectionToken, "full").get(),
    namespaces: [...di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, "full")],
  });
  const stored = {
    name: "Production",
    image: full.preferences.icon.image,
    httpsProxy: "http://proxy:8080",
    namespaces: ["shop", "till"],
  };
  // Main has its values as soon as the start is done, while the window gets them later and is
  // polled.
  expect(read(main)).toEqual(stored);
  await expect.poll(() => read(window)).toEqual(stored);

  // One change of each sort, made in the window: a box emptied, an icon replaced and a set
  // cleared.
  runInAction(() => {
    window.inject(clusterHttpsProxyPreferenceInjectionToken, "full").set(undefined);
    window.inject(setClusterAppearanceColourInjectionToken, "full")("#123456");
    window.inject(clusterAccessibleNamespacesPreferencesInjectionToken, "full").clear();
  });

  // The image goes because an icon is either an image or a background, and the colour has taken
  // its place. The name was left alone and has to stay.
  const changed = { ...stored, image: undefined, httpsProxy: undefined, namespaces: [] };
  await expect.poll(() => read(main)).toEqual(changed);
  // Only the icon is compared here; other preferences in the file may be anything.
  await expect
    .poll(async () => (await readClusters())[0].preferences)
    .toMatchObject({ icon: { type: "background", background: "#123456" } });

  // Now the other way round, from main to the window, with the earlier changes still in force.
  runInAction(() => main.inject(clusterHttpsProxyPreferenceInjectionToken, "full").set("http://b"));
  await expect.poll(() => read(window)).toEqual({ ...changed, httpsProxy: "http://b" });
});
