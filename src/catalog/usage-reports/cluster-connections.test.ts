/*
 * Checks which connection events are told as the statuses of clusters change, and as tracking
 * stops. Each test drives a substituted list of entities, from which the tracked clusters and
 * their statuses follow, and collects the told events as strings. Real timers are used, so each
 * change of the list is followed by a short wait.
 */
import { setTimeout } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { type Entity, entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { trackClusterConnectionChangesInjectable } from "./main/cluster-connections.ts";
import { telemetryForClusterConnectFeature } from "./main/feature.ts";

type Statuses = Readonly<Record<string, string>>;

/**
 * What sets the type of a cluster, by id. An id without an entry, such as "other", gets no labels
 * and no extra spec, and so counts as "Unknown".
 */
const sources: Readonly<Record<string, { readonly labels?: object; readonly spec?: object }>> = {
  local: { labels: { isLocal: true, isSpacesCluster: true } },
  eks: { spec: { awsProfileName: "shop" } },
};

const toEntity = ([id, phase]: readonly [id: string, phase: string]) =>
  ({
    ...clusterEntityKind,
    metadata: { id, name: id, labels: sources[id]?.labels ?? {} },
    spec: { contextName: id, filePath: "/kubeconfig", ...sources[id]?.spec },
    status: { phase, reason: "" },
  }) as unknown as Entity;

const start = async (initial: Statuses) => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [telemetryForClusterConnectFeature] });
  const entities = observable.box<readonly Entity[]>([], { deep: false });
  const told: string[] = [];

  const setStatuses = async (statuses: Statuses) => {
    // The wait of 10 ms has to outlast the delay of 1 ms with which the tracking follows the list.
    runInAction(() => entities.set(Object.entries(statuses).map(toEntity)));
    // Clusters are followed, and no longer followed, a moment later.
    await setTimeout(10);
  };

  substitute(di, entitiesWithKindInjectionToken, entities);
  substitute(di, tellTelemetryInjectionToken, ({ action, params }) =>
    told.push(`${params?.clusterId} (${params?.clusterType}) ${action}`),
  );
  // Only this cluster gets an id in its metadata, so the events of the others carry null.
  di.inject(clusterMetadataInjectionToken, "local").set("id", "hash-of-local");
  await setStatuses(initial);
  const tracking = di.inject(trackClusterConnectionChangesInjectable);
  tracking.start();

  return { entities, told, setStatuses, stop: tracking.stop };
};

it("tells how connections change, each time", async () => {
  const { told, setStatuses } = await start({ local: "disconnected", eks: "connected" });
  expect(told).toEqual([]);

  // Nothing is told of eks, as "auth-error" is not among the told changes, nor of other, whose
  // first status is merely noted.
  await setStatuses({ local: "connecting", eks: "auth-error", other: "connecting" });
  await setStatuses({ local: "connected", other: "connected" });
  await setStatuses({ local: "disconnected" });

  expect(told).toEqual([
    "hash-of-local (Local Kubeconfig) connecting",
    "hash-of-local (Local Kubeconfig) connected",
    "null (Unknown) connected",
    "hash-of-local (Local Kubeconfig) disconnected",
  ]);
});

it("tells of those that the application closes with, though the catalog is empty by then", async () => {
  const { entities, told, setStatuses, stop } = await start({ local: "connected", eks: "offline" });
  await setStatuses({ local: "connected", eks: "connected", other: "disconnected" });

  // No wait here: stopping comes before the tracking has followed the emptied list, so the last
  // known statuses still count. The cluster "other" was disconnected already and is not told
  // again.
  runInAction(() => entities.set([]));
  stop();

  expect(told).toEqual([
    "null (EKS) connected",
    "hash-of-local (Local Kubeconfig) disconnected",
    "null (EKS) disconnected",
  ]);
});
