import { computed, runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { ensurePersistenceInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterInjectionToken, clustersInjectionToken } from "#kube/clusters/records/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import {
  clusterDisplayNameInjectionToken,
  clusterDisplayNameStateInjectionToken,
} from "./contracts.ts";
import { clusterAppearanceStateFeature } from "./feature.ts";

it("tells clusters of one name apart by their files", () => {
  const clusters = [
    ["a", "prod", "/home/anna/.kube/config"],
    ["b", "prod", "/home/anna/work/config"],
    ["c", "prod", "/home/anna/work/eu.yaml"],
    ["d", "staging", "/home/anna/.kube/config"],
  ].map(([id = "", name = "", kubeconfigFilePath = ""]) => ({
    id,
    name,
    contextName: name,
    kubeconfigFilePath,
    connectionStatusPhase: undefined,
  }));
  const di = createContainer("window");
  registerFeature(di, clusterAppearanceStateFeature);
  substitute(di, ensurePersistenceInjectionToken, () => {});
  substitute(
    di,
    clustersInjectionToken,
    computed(() => clusters),
  );
  di.override(clusterInjectionToken, (_di, clusterId) =>
    computed(() => clusters.find(({ id }) => id === clusterId)),
  );
  const getNames = () =>
    clusters.map(({ id }) => di.inject(clusterDisplayNameInjectionToken, id).get());

  expect(getNames()).toEqual([
    "prod (.kube/config)",
    "prod (work/config)",
    "prod (eu.yaml)",
    "staging",
  ]);

  runInAction(() => di.inject(clusterDisplayNameStateInjectionToken, "a").set("mine"));
  expect(getNames()).toEqual(["mine", "prod (config)", "prod (eu.yaml)", "staging"]);
});
