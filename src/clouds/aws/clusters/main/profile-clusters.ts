import { difference, pick } from "es-toolkit";
import { comparer, computed, observable, runInAction } from "mobx";
import { manualEksRegionsInjectionToken } from "#clouds/aws/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { createLoading } from "#kube/entities/contracts.ts";
import { formatConnectionError } from "#settings/proxies/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { awsCredentialStatusInjectionToken, forgetAwsProfileInjectionToken } from "./contracts.ts";
import { isRefusedByPolicy, ListingError } from "./credential-status.ts";
import { type EksCluster, listEksClustersInjectable } from "./list-clusters.ts";
import { regionsOfAwsProfileInjectable } from "./list-regions.ts";
import { awsDiscoveryRevisionInjectable } from "./revisions.ts";

type ClustersByRegion = Readonly<Record<string, readonly EksCluster[]>>;

/** The clusters that were listed last, by profile and region. Only a good answer changes them. */
export const listedClustersInjectable = make("listed-eks-clusters", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-eks", "clusters"],
    observable.map<string, ClustersByRegion>([], { deep: false }),
  ),
);

/** Removes the kubeconfigs of clusters that are no longer listed. */
export const removeKubeconfigsInjectable = make(
  "remove-eks-kubeconfigs",
  (di) => async (before: ClustersByRegion, after: ClustersByRegion) => {
    const removeFile = di.inject(removeFileIfExistsInjectionToken);
    const [old, current] = [before, after].map((clusters) =>
      Object.values(clusters).flatMap((found) => found.map(({ filePath }) => filePath)),
    );
    await Promise.all(difference(old ?? [], current ?? []).map((path) => removeFile(path)));
  },
);

export const forgetAwsProfileInjectable = provide(
  forgetAwsProfileInjectionToken,
  (di) => async (profileName, newProfileName) => {
    const clusters = await di.inject(listedClustersInjectable).promise();
    const manualRegions = await di.inject(manualEksRegionsInjectionToken);
    const regions = manualRegions.get(profileName);
    const listed = clusters.get(profileName) ?? {};

    runInAction(() => {
      clusters.delete(profileName);
      manualRegions.delete(profileName);

      if (regions && newProfileName) {
        manualRegions.set(newProfileName, regions);
      }
    });
    await di.inject(removeKubeconfigsInjectable)(listed, {});
  },
);

/** The clusters of a profile for the catalog. While somebody observes them, all regions are asked every minute. */
export const clustersOfAwsProfileInjectable = getInjectable({
  id: "clusters-of-aws-profile",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, profileName: string) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const discoveryRevision = di.inject(awsDiscoveryRevisionInjectable);
    const regions = di.inject(regionsOfAwsProfileInjectable, profileName);
    const listClusters = di.inject(listEksClustersInjectable);
    const listed = di.inject(listedClustersInjectable);
    const removeKubeconfigs = di.inject(removeKubeconfigsInjectable);
    const status = di.inject(awsCredentialStatusInjectionToken, profileName);
    const settledRegions = observable.set<string>();

    const read = () => listed.reactive.current()?.get(profileName) ?? {};

    const change = async (getChanged: (current: ClustersByRegion) => ClustersByRegion) => {
      const clusters = await listed.promise();
      const known = read();
      const changed = getChanged(known);

      if (!comparer.structural(known, changed)) {
        runInAction(() => clusters.set(profileName, changed));
        await removeKubeconfigs(known, changed);
      }
    };

    /** Gives the reason where it fails. What was listed last stays then. */
    const scanRegion = async (region: string): Promise<string | undefined> => {
      try {
        const found = await listClusters(profileName, region, read()[region] ?? []);
        await change((current) => ({ ...current, [region]: found }));

        return undefined;
      } catch (error) {
        return isRefusedByPolicy((error as Error).cause)
          ? undefined
          : `${region}: ${formatConnectionError(error)}`;
      } finally {
        runInAction(() => settledRegions.add(region));
      }
    };

    const scan = asyncComputed({
      getValueFromObservedPromise: async () => {
        minute.get();
        discoveryRevision.get();
        const current = regions.get();

        if (!current?.isOk) {
          return;
        }

        await change((clusters) => pick(clusters, [...current.value]));
        const reasons = (await Promise.all(current.value.map(scanRegion))).filter(Boolean);

        // Credentials that have expired are the better reason.
        if (status.isActive.get()) {
          await status.setRegionListError(
            reasons.length > 0 ? new ListingError(reasons.join("\n")) : undefined,
          );
        }
      },
    });

    return computed(() => {
      // Reading it keeps it going.
      scan.value.get();
      const current = regions.get();
      const clusters = Object.values(read()).flat();

      const isLoading = current?.isOk
        ? current.value.some((region) => !settledRegions.has(region))
        : !status.regionListError.get();

      return [
        ...clusters.map(({ id, arn, name, region, filePath }) =>
          createKubernetesClusterContext({
            metadata: { id, name: `${name} (${region})` },
            spec: {
              contextName: arn,
              filePath,
              origin: profileName,
              awsProfileName: profileName,
            },
          }),
        ),
        ...(isLoading ? createLoading() : []),
      ];
    });
  },
});
