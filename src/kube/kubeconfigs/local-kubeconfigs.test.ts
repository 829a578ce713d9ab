/*
 * Tests the way of clusters from kubeconfigs on disk, through main's discovery and entities, to
 * the records that a window sees. One long test takes real files through a chain of changes: they
 * appear, break, are mended, are named twice, vanish and return. Each step starts from what the
 * one before has left, so their order matters. Changes are noticed some time after they are
 * written, so most expectations are polled.
 */
import { execFileSync } from "node:child_process";
import { mkdir, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { observe, runInAction } from "mobx";
import { expect, it } from "vitest";
import {
  directoryForKubeConfigsInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { syncKubeconfigEntriesInjectable } from "#settings/user-preferences/contracts.ts";
import { userPreferencesMainFeature } from "#settings/user-preferences/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { unreadableLocalKubeconfigsInjectionToken } from "./contracts.ts";
import { localKubernetesClusterContextsFeature } from "./feature.ts";
import { entitySourceLocalKubernetesClusterContextsFeature } from "./main/feature.ts";

/**
 * Two entries of no use follow the given contexts: one names a user that is not in the file, the
 * other has no name. Neither may become a cluster.
 */
const getKubeconfig = (...contexts: readonly string[]) => `
apiVersion: v1
kind: Config
clusters: [{ name: some-cluster, cluster: { server: "https://localhost" } }]
users: [{ name: some-user, user: { token: secret } }]
contexts:
${contexts.map((name) => `- { name: ${name}, context: { cluster: some-cluster, user: some-user } }`).join("\n")}
- { name: without-user, context: { cluster: some-cluster, user: nobody } }
- { context: { cluster: some-cluster, user: some-user } }
`;

it("lets every process know the clusters of watched kubeconfigs, as these come, change and go", async () => {
  const home = await createTemporaryFolder();
  const kubeFolder = join(home, ".kube");
  const pastedFolder = join(home, "kubeconfigs");

  const { main, window } = await connectProcesses({
    main: [
      fsMainFeature,
      userPreferencesMainFeature,
      entitySourceLocalKubernetesClusterContextsFeature,
      clusterSourceFeature,
    ],
    window: [
      entityAggregatorRendererFeature,
      clusterSourceFeature,
      localKubernetesClusterContextsFeature,
    ],
    // Home and both application folders lead into the temporary folder, so the kubeconfigs of
    // whoever runs the test play no part.
    prepare: (di) => {
      substitute(di, homeDirectoryInjectionToken, home);
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(home));
      substitute(di, directoryForKubeConfigsInjectionToken, Promise.resolve(pastedFolder));
    },
  });
  const clusters = window.inject(clusterRecordsInjectionToken);
  // MobX keeps a computed value up to date only while something observes it. This observer does
  // nothing else, and bridges the time between polls.
  observe(clusters, () => {});
  const expectClusters = (...names: readonly string[]) =>
    expect.poll(() => clusters.get().map(({ name }) => name)).toEqual(names);

  // The folder is not there yet.
  await mkdir(join(kubeFolder, "cache"), { recursive: true });
  // Neither this file nor the next may give a cluster: one lies a folder too deep, the other has
  // the name of a lock file.
  await writeFile(join(kubeFolder, "cache", "config"), getKubeconfig("too-deep"));
  await writeFile(join(kubeFolder, "config.lock"), getKubeconfig("ignored"));
  await writeFile(join(kubeFolder, "config"), getKubeconfig("first", "second"));
  await expectClusters("first", "second");
  // With no cluster at all, the id would be "", which the pattern below turns down.
  const [{ id = "" } = {}] = clusters.get();
  expect(id).toMatch(/^[0-9a-z-]{1,63}$/);
  expect(main.inject(clusterRecordsInjectionToken).get()[0]).toMatchObject({
    id,
    contextName: "first",
    kubeconfigFilePath: join(kubeFolder, "config"),
  });

  // Who reads one waits for ever, and only so many can.
  for (let count = 0; count < 8; count += 1) {
    // Node reads files on four threads unless told otherwise, so eight reads that never end would
    // hold up the reading of every other file.
    execFileSync("mkfifo", [join(kubeFolder, `pipe-${count}`)]);
  }

  // The list is never closed, so this can't be parsed. The clusters last read from the file are
  // expected to stay meanwhile.
  await writeFile(join(kubeFolder, "config"), "half a file: [");
  await mkdir(pastedFolder);
  await writeFile(join(pastedFolder, "pasted"), getKubeconfig("pasted"));
  await expectClusters("first", "second", "pasted");
  const unreadable = main.inject(unreadableLocalKubeconfigsInjectionToken);
  // A problem with a context name is about one entry of a file. Only those without one, which are
  // about a whole file, count here.
  const expectUnreadable = (...names: readonly string[]) =>
    expect
      .poll(() =>
        unreadable
          .get()
          .filter(({ contextName }) => contextName === undefined)
          .map(({ filePath }) => filePath),
      )
      .toEqual(names.map((name) => join(kubeFolder, name)));
  // This is no kubeconfig either, yet only `config` is expected among the unreadable ones.
  await writeFile(join(kubeFolder, "notes.txt"), "clusters to look at [");
  await expectUnreadable("config");

  // `first` is gone from the file and has to go as a cluster. `second` is there twice and has to
  // give one cluster only.
  await writeFile(join(kubeFolder, "config"), getKubeconfig("second", "third", "second"));
  await expectClusters("second", "third", "pasted");
  const ofConfig = unreadable
    .get()
    .filter(({ filePath }) => filePath === join(kubeFolder, "config"));
  // The contexts in the file are second, third, second, without-user and the nameless one, which
  // makes the last number 5.
  expect(ofConfig.map(({ contextName, reason }) => [contextName, reason])).toEqual([
    ["without-user", 'Its user "nobody" is not in this file'],
    ["second", 'There is more than one context "second"'],
    ["number 5", "The context number 5 has no name"],
  ]);
  // The file can be read again, so it is no longer listed as a whole.
  await expectUnreadable();

  // Named by itself, too, a file gives its clusters once.
  runInAction(() =>
    main
      .inject(syncKubeconfigEntriesInjectable)
      .set([{ filePath: kubeFolder }, { filePath: join(kubeFolder, "config") }]),
  );
  await writeFile(join(kubeFolder, "other"), getKubeconfig("other"));
  await expectClusters("second", "third", "other", "pasted");

  // The watch has to outlive its folder: made anew below, the folder is expected to give clusters
  // again without a change of the preferences.
  await rm(kubeFolder, { recursive: true });
  await expectClusters("pasted");
  await mkdir(kubeFolder);
  await writeFile(join(kubeFolder, "config"), getKubeconfig("first"));
  await expectClusters("first", "pasted");
  // The same context in the same file has the id it had at the start, so whatever is kept under
  // that id still belongs to it.
  expect(clusters.get()[0]?.id).toBe(id);

  // Without entries the watched folder gives nothing more. The folder of pasted kubeconfigs needs
  // no entry, so its cluster stays.
  runInAction(() => main.inject(syncKubeconfigEntriesInjectable).set([]));
  await expectClusters("pasted");
});
