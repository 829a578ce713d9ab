import { pick } from "es-toolkit";
import { comparer, computed, observable, runInAction } from "mobx";
import {
  manualEksRegionsInjectionToken,
  manualEksRegionsRevisionInjectionToken,
} from "#clouds/aws/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { createLoading } from "#kube/entities/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { awsCredentialStatusInjectionToken, forgetAwsProfileInjectionToken } from "./contracts.ts";
import { type EksCluster, listEksClustersInjectable } from "./list-clusters.ts";
import { listRegionsOfAwsProfileInjectable } from "./list-regions.ts";
import { awsDiscoveryRevisionInjectable } from "./revisions.ts";

type Regions = Result<readonly string[], Error>;

/** The regions of a profile, listed anew when something has changed, and every minute until it succeeds. */
export const regionsInjectable = getInjectable({
  id: "regions-of-aws-profile",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, profileName: string) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const discoveryRevision = di.inject(awsDiscoveryRevisionInjectable);
    const manualRegionsRevision = di.inject(manualEksRegionsRevisionInjectionToken);
    const listRegions = di.inject(listRegionsOfAwsProfileInjectable);
    const status = di.inject(awsCredentialStatusInjectionToken, profileName);
    let asked: { readonly key: string; readonly regions: Promise<Regions> } | undefined;
    let good: { readonly key: string; readonly regions: Regions } | undefined;

    const list = async (key: string): Promise<Regions> => {
      await status.refresh({ force: false });

      if (!status.isActive.get()) {
        return result.error(status.regionListError.get() ?? new Error("Inactive credentials"));
      }

      const regions = await listRegions(profileName);
      await status.setRegionListError(regions.isOk ? undefined : regions.error);

      if (regions.isOk) {
        good = { key, regions };
      }

      return regions;
    };

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        minute.get();
        status.isActive.get();
        const key = `${discoveryRevision.get()} ${manualRegionsRevision.get()}`;

        if (good?.key === key) {
          return good.regions;
        }

        if (asked?.key !== key) {
          const regions = list(key).finally(() => {
            asked = asked?.regions === regions ? undefined : asked;
          });
          asked = { key, regions };
        }

        const regions = await asked.regions;

        return good?.regions ?? regions;
      },
      betweenUpdates: "show-latest-value",
    }).value;
  },
});

/** What was listed last, by profile and region. Only a good answer changes it. */
export const listedClustersInjectable = make("listed-eks-clusters", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-eks", "clusters"],
    observable.map<string, Readonly<Record<string, readonly EksCluster[]>>>([], { deep: false }),
  ),
);

export const forgetAwsProfileInjectable = provide(
  forgetAwsProfileInjectionToken,
  (di) => async (profileName, newProfileName) => {
    const clusters = await di.inject(listedClustersInjectable).promise();
    const manualRegions = await di.inject(manualEksRegionsInjectionToken);
    const regions = manualRegions.get(profileName);

    runInAction(() => {
      clusters.delete(profileName);
      manualRegions.delete(profileName);

      if (regions && newProfileName) {
        manualRegions.set(newProfileName, regions);
      }
    });
  },
);

/** The clusters of a profile for the catalog. While somebody observes them, all regions are asked every minute. */
export const clustersOfAwsProfileInjectable = getInjectable({
  id: "clusters-of-aws-profile",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, profileName: string) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const discoveryRevision = di.inject(awsDiscoveryRevisionInjectable);
    const regions = di.inject(regionsInjectable, profileName);
    const listClusters = di.inject(listEksClustersInjectable);
    const listed = di.inject(listedClustersInjectable);
    const status = di.inject(awsCredentialStatusInjectionToken, profileName);
    const settledRegions = observable.set<string>();

    const scan = asyncComputed({
      getValueFromObservedPromise: async () => {
        minute.get();
        discoveryRevision.get();
        const current = regions.get();

        if (!current?.isOk) {
          return;
        }

        const clusters = await listed.promise();
        const read = () => clusters.get(profileName) ?? {};
        const keep = (changed: ReturnType<typeof read>) => {
          if (!comparer.structural(read(), changed)) {
            runInAction(() => clusters.set(profileName, changed));
          }
        };

        keep(pick(read(), [...current.value]));

        await Promise.all(
          current.value.map(async (region) => {
            try {
              const found = await listClusters(profileName, region, read()[region] ?? []);
              keep({ ...read(), [region]: found });
            } catch {
              // It is logged, and what was listed last stays.
            }

            runInAction(() => settledRegions.add(region));
          }),
        );
      },
    });

    return computed(() => {
      // Reading it keeps it going.
      scan.value.get();
      const current = regions.get();
      const clusters = Object.values(listed.reactive.current()?.get(profileName) ?? {}).flat();

      const isLoading = current?.isOk
        ? current.value.some((region) => !settledRegions.has(region))
        : !status.regionListError.get();

      return [
        ...clusters.map(({ id, arn, name, region, filePath }) =>
          createKubernetesClusterContext({
            metadata: { id, name: `${name} (${region})` },
            spec: { contextName: arn, filePath, awsProfileName: profileName },
          }),
        ),
        ...(isLoading ? createLoading() : []),
      ];
    });
  },
});
