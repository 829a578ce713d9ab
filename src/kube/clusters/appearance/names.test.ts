/*
 * Checks the display names computed for seven made-up clusters against the full list of expected
 * texts. The container gets the real appearance feature, while the cluster records and persistence
 * are substituted, so the names follow from the array in the test alone. One name is then chosen
 * by hand to see the others adapt.
 */
import { computed, runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { ensurePersistenceInjectionToken } from "#kube/clusters/contracts.ts";
import {
  clusterRecordInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  clusterDisplayNameInjectionToken,
  clusterDisplayNameStateInjectionToken,
} from "./contracts.ts";
import { clusterAppearanceStateFeature } from "./feature.ts";

it("tells clusters of one name apart by their files, or by where they are in a cloud", () => {
  const clusters = [
    ["a", "prod", "/home/anna/.kube/config"],
    ["b", "prod", "/home/anna/work/config"],
    ["c", "prod", "/home/anna/work/eu.yaml"],
    ["d", "staging", "/home/anna/.kube/config"],
    ["e", "blue", "/data/1f3e.yaml", "Production/blue-group"],
    ["f", "blue", "/data/a09c.yaml", "Tests/blue-group"],
    ["g", "blue", "/data/77b1.yaml", "work"],
  ].map(([id = "", name = "", kubeconfigFilePath = "", origin]) => ({
    id,
    name,
    contextName: name,
    kubeconfigFilePath,
    origin,
    connectionStatusPhase: undefined,
  }));
  // Both the list of records and the lookup by id read the same array, so a cluster is found under
  // its id with the same data as in the list.
  const di = createContainer("window");
  registerFeature(di, clusterAppearanceStateFeature);
  substitute(di, ensurePersistenceInjectionToken, () => {});
  substitute(
    di,
    clusterRecordsInjectionToken,
    computed(() => clusters),
  );
  di.override(clusterRecordInjectionToken, (_di, clusterId) =>
    computed(() => clusters.find(({ id }) => id === clusterId)),
  );
  const getNames = () =>
    clusters.map(({ id }) => di.inject(clusterDisplayNameInjectionToken, id).get());

  expect(getNames()).toEqual([
    "prod (.kube/config)",
    "prod (work/config)",
    "prod (eu.yaml)",
    "staging",
    "blue (Production/blue-group)",
    "blue (Tests/blue-group)",
    "blue (work)",
  ]);

  // With "a" called "mine", only "b" among the clusters still shown as prod has a file called
  // config. Its folder is no longer needed, so "work/config" shrinks to "config".
  runInAction(() => di.inject(clusterDisplayNameStateInjectionToken, "a").set("mine"));
  expect(getNames().slice(0, 4)).toEqual(["mine", "prod (config)", "prod (eu.yaml)", "staging"]);
});
