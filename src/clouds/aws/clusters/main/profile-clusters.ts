/*
 * Lists the EKS clusters of one AWS profile region by region and turns them into entities for the
 * catalog. A scan starts again when the minute ticks, the discovery revision grows, the kept
 * access key id changes or the regions change. Each region writes its own answer into a shared
 * persisted map as soon as it has one, and the computed entities read that map, so clusters known
 * from earlier show before a scan ends. The kubeconfig files follow the map: a path that drops out
 * of it is removed.
 */
import { difference, pick } from "es-toolkit";
import { comparer, computed, observable, runInAction } from "mobx";
import { eksClusterInCreationKind, manualEksRegionsInjectionToken } from "#clouds/aws/contracts.ts";
import {
  awsCredentialsInjectionToken,
  getAwsClientOptionsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import { createLoading, entityApiVersion } from "#kube/entities/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { awsCredentialStatusInjectionToken, forgetAwsProfileInjectionToken } from "./contracts.ts";
import { isRefusedByPolicy, ListingError, NoClustersAllowedError } from "./credential-status.ts";
import { deniedRegionsInjectable } from "./denied-regions.ts";
import { type EksCluster, listEksClustersInjectable } from "./list-clusters.ts";
import { regionsOfAwsProfileInjectable } from "./list-regions.ts";
import { awsDiscoveryRevisionInjectable } from "./revisions.ts";

/**
 * Replace the whole record to change it: the map that holds it is shallow, so a change inside a
 * record would reach no observer.
 */
type ClustersByRegion = Readonly<Record<string, readonly EksCluster[]>>;

/** The clusters that were listed last, by profile and region. Only a good answer changes them. */
export const listedClustersInjectable = make("listed-eks-clusters", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["aws-eks", "clusters"],
    observable.map<string, ClustersByRegion>([], { deep: false }),
    isObject,
  ),
);

/** Removes the kubeconfigs of clusters that are no longer listed. */
export const removeKubeconfigsInjectable = make(
  "remove-eks-kubeconfigs",
  (di) => async (before: ClustersByRegion, after: ClustersByRegion) => {
    const removeFile = di.inject(removeFileIfExistsInjectionToken);
    // Paths are compared across all regions together. With a and b before, and b and c after, only
    // a is removed.
    const [old, current] = [before, after].map((clusters) =>
      Object.values(clusters).flatMap((found) => found.map(({ filePath }) => filePath)),
    );
    await Promise.all(difference(old ?? [], current ?? []).map((path) => removeFile(path)));
  },
);

/**
 * Drops the listed clusters of a profile and their kubeconfigs. With a new name, the regions
 * chosen by hand move over to it, but the clusters don't: they have to be listed again under that
 * name.
 */
export const forgetAwsProfileInjectable = provide(
  forgetAwsProfileInjectionToken,
  (di) => async (profileName, newProfileName) => {
    const clusters = await di.inject(listedClustersInjectable).promise();
    const manualRegions = await di.inject(manualEksRegionsInjectionToken);
    // Both are read before the action deletes them: the regions may be needed for the new name,
    // the clusters for removing their files.
    const regions = manualRegions.get(profileName);
    const listed = clusters.get(profileName) ?? {};

    runInAction(() => {
      clusters.delete(profileName);
      manualRegions.delete(profileName);

      if (regions && newProfileName) {
        manualRegions.set(newProfileName, regions);
      }
    });
    // With nothing left afterwards, every path of the profile counts as gone.
    await di.inject(removeKubeconfigsInjectable)(listed, {});
  },
);

/**
 * Gives an empty text when the credentials can't be resolved or there are none, so that a scan
 * goes on and each region reports its own failure.
 */
export const readAccessKeyIdInjectable = make(
  "read-access-key-id-of-aws-profile",
  (di) => async (profileName: string) => {
    const { credentials } = await di.inject(getAwsClientOptionsInjectionToken)(profileName);
    const read = await withTryForResult(credentials)();

    return unwrapResultOrUndefined(read)?.accessKeyId ?? "";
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
    const denied = di.inject(deniedRegionsInjectable, profileName);
    const kept = asReactive(di.inject(awsCredentialsInjectionToken));
    const readAccessKeyId = di.inject(readAccessKeyIdInjectable);
    // Regions that have answered at least once, well or badly. It only grows, so the scans of
    // later minutes don't bring the loading row back for them.
    const settledRegions = observable.set<string>();

    /** Changes whenever the credentials of a role or a sign-in are renewed, by whomever. */
    const renewedKeyId = computed(() => kept.get()?.get(profileName)?.accessKeyId);
    const read = () => listed.reactive.current()?.get(profileName) ?? {};

    // Takes a function because regions answer at the same time. The current record is read after
    // the wait, and nothing is awaited between that and the set, so two regions that finish
    // together both keep their clusters.
    const change = async (getChanged: (current: ClustersByRegion) => ClustersByRegion) => {
      const clusters = await listed.promise();
      const known = read();
      const changed = getChanged(known);

      // An equal answer is a new object all the same, and setting it would wake the observers
      // every minute for nothing.
      if (!comparer.structural(known, changed)) {
        runInAction(() => clusters.set(profileName, changed));
        await removeKubeconfigs(known, changed);
      }
    };

    /** Gives the reason where it fails. What was listed last stays then. */
    const scanRegion = async (region: string): Promise<string | undefined> => {
      try {
        // Clusters and a problem can come together: what was found is stored, and the problem is
        // still reported.
        const { clusters, problem } = await listClusters(profileName, region, read()[region] ?? []);
        await change((current) => ({ ...current, [region]: clusters }));

        return problem && `${region}: ${problem}`;
      } catch (error) {
        // A refusal by policy is no reason by itself, as other regions may be allowed. Whether all
        // of them refuse is decided in findProblem.
        return isRefusedByPolicy((error as Error).cause)
          ? undefined
          : `${region}: ${formatUnknownError(error)}`;
      } finally {
        // A region that failed is settled too, or the loading row would stay for as long as it
        // fails.
        runInAction(() => settledRegions.add(region));
      }
    };

    // If two regions are asked and both are denied, the profile may list nothing, and the first
    // denial explains it. If one is denied and the other fails, only the failure is reported.
    const findProblem = (asked: readonly string[], reasons: readonly string[]) => {
      // The length is checked because every() is true for an empty list.
      const isRefused = asked.length > 0 && asked.every(denied.isDenied);

      if (isRefused) {
        return new NoClustersAllowedError(formatUnknownError(denied.getReason(asked[0] ?? "")));
      }

      return reasons.length > 0 ? new ListingError(reasons.join("\n")) : undefined;
    };

    // Scans can overlap, since a slow region may still be pending when the next minute starts
    // another. The number tells a scan whether it is still the newest.
    let latestScan = 0;

    const scan = asyncComputed({
      getValueFromObservedPromise: async () => {
        // MobX tracks only what is read before the first await. Read any later, these values would
        // no longer start a new scan.
        minute.get();
        discoveryRevision.get();
        renewedKeyId.get();
        const current = regions.get();

        // Without a list of regions nothing is asked, and the clusters listed last stay as they
        // are.
        if (!current?.isOk) {
          return;
        }

        latestScan += 1;
        const ownScan = latestScan;
        const asked = current.value;
        denied.forgetUnless(await readAccessKeyId(profileName));
        // Drops the regions that are no longer asked, along with their kubeconfigs. With
        // eu-north-1 and us-east-1 stored and only eu-north-1 asked, us-east-1 goes.
        await change((clusters) => pick(clusters, [...asked]));
        // scanRegion turns its errors into texts, so one failing region doesn't end the wait for
        // the others.
        const reasons = await Promise.all(asked.map(scanRegion));

        // Credentials that have expired are the better reason, and a newer scan knows better.
        if (status.isActive.get() && ownScan === latestScan) {
          await status.setRegionListError(
            findProblem(
              asked,
              reasons.filter((reason) => reason !== undefined),
            ),
          );
        }
      },
    });

    return computed(() => {
      // Reading it keeps it going.
      scan.value.get();
      const current = regions.get();
      const clusters = Object.values(read()).flat();

      // With three regions of which two have settled, the loading row stays below the clusters
      // found so far. Before the regions are known, it stays until there is an error about them.
      const isLoading = current?.isOk
        ? current.value.some((region) => !settledRegions.has(region))
        : !status.regionListError.get();

      return [
        ...clusters.map(({ id, arn, name, region, filePath, isInCreation }) =>
          isInCreation
            ? {
                apiVersion: entityApiVersion,
                kind: eksClusterInCreationKind,
                metadata: { id, name: `${name} (${region}) is being created` },
              }
            : createKubernetesClusterContext({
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
