/*
 * Lists the clusters of one profile in one region and has a kubeconfig written for those with an
 * address. AWS lists names only, so each cluster is then described, and one that fails falls back
 * on what the caller knew before. A refusal by policy marks the region so that later scans skip
 * it, while an expired token has the credentials checked. Kubeconfigs are written alongside, and
 * the listing does not wait for them.
 */
import type { Cluster } from "@aws-sdk/client-eks";
import {
  getCloudKubeconfigPathInjectionToken,
  writeCloudKubeconfigInjectionToken,
} from "#clouds/accounts/main/contracts.ts";
import { isTokenExpiredErrorInjectionToken } from "#clouds/aws/contracts.ts";
import { getAwsClientOptionsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import {
  getPredictableIdInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  logDebugInjectionToken,
  logErrorInjectionToken,
  logInfoInjectionToken,
} from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { awsCredentialStatusInjectionToken } from "./contracts.ts";
import { isRefusedByPolicy } from "./credential-status.ts";
import { deniedRegionsInjectable } from "./denied-regions.ts";

/** A cluster as one profile sees it. Its kubeconfig has that profile's credentials. */
export type EksCluster = {
  /**
   * Made from the ARN and the profile name together, and the path of the kubeconfig is made from
   * it in turn.
   */
  readonly id: string;
  readonly arn: string;
  readonly name: string;
  readonly region: string;
  /** Of its kubeconfig. */
  readonly filePath: string;
  /** Whether AWS is still creating it. Then it has no address yet. */
  readonly isInCreation?: boolean;
};

export type ListedClusters = {
  readonly clusters: readonly EksCluster[];
  /** Why some are missing that AWS has named. */
  readonly problem?: string | undefined;
};

/** One region that hangs must not hide what is new in the others. */
const timeForRegion = 20_000;
const describedAtOnce = 8;
/** AWS throttles who has many clusters. Then each is asked for again, more and more slowly. */
const patience = { retryMode: "adaptive", maxAttempts: 10 };

export const refreshCredentialStatusIfTokenExpiredInjectable = make(
  "refresh-aws-credential-status-if-token-expired",
  (di) => async (profileName: string, error: unknown) => {
    if (di.inject(isTokenExpiredErrorInjectionToken)(error)) {
      di.inject(logInfoInjectionToken)(
        `Refreshing AWS profile credential status for profile ${profileName} ${new Date().toISOString()}`,
      );
      // Not forced, so when many clusters fail at once they share one check.
      await di.inject(awsCredentialStatusInjectionToken, profileName).refresh({ force: false });
    }
  },
);

export const updateEksKubeconfigInjectable = make("update-eks-kubeconfig", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const writeKubeconfig = di.inject(writeCloudKubeconfigInjectionToken);
  const refreshIfExpired = di.inject(refreshCredentialStatusIfTokenExpiredInjectable);

  return di.inject(withOrphanPromiseForInjectionToken)("update-eks-kubeconfig")(
    async (
      profileName: string,
      { id, arn, name, region }: EksCluster,
      { certificateAuthority, endpoint = "" }: Cluster,
    ) => {
      // The file gets a command that fetches a token, not the token itself. The profile name is
      // among its arguments, so the command knows whose credentials to use.
      const written = await writeKubeconfig({
        id,
        contextName: arn,
        server: endpoint,
        certificateAuthorityData: certificateAuthority?.data,
        tokenCommand: ["get-eks-token", name, region, profileName],
      });

      // A failed write is logged and not thrown, so the cluster stays in the list.
      if (!written.isOk) {
        logError(`Failed to update kubeconfig for EKS cluster ${name}`, written.error);
        await refreshIfExpired(profileName, written.error);
      }
    },
  );
});

/**
 * For "blue" and "green" it gives "2 clusters are missing (blue, green): " and the text of the
 * reason; for none it gives undefined.
 */
const describeMissing = (missing: readonly string[], reason: unknown) =>
  missing.length > 0
    ? `${missing.length === 1 ? "1 cluster is" : `${missing.length} clusters are`} missing (${missing.join(", ")}): ${formatUnknownError(reason)}`
    : undefined;

/** The clusters of a profile in one region. What can't be described is as it was before. */
export const listEksClustersInjectable = make("list-eks-clusters", (di) => {
  const logDebug = di.inject(logDebugInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);
  const getKubeconfigPath = di.inject(getCloudKubeconfigPathInjectionToken);
  const getPredictableId = di.inject(getPredictableIdInjectionToken);
  const updateKubeconfig = di.inject(updateEksKubeconfigInjectable);
  const refreshIfExpired = di.inject(refreshCredentialStatusIfTokenExpiredInjectable);

  // The known clusters must be of this region alone: they are looked up by name only, and a denied
  // region returns them all.
  return async (
    profileName: string,
    region: string,
    known: readonly EksCluster[],
  ): Promise<ListedClusters> => {
    const place = `for profile ${profileName} in region ${region}`;
    const { isDenied, markDenied } = di.inject(deniedRegionsInjectable, profileName);

    // The scan that meets the refusal throws. Later ones end here without a request, until the
    // denied regions are forgotten.
    if (isDenied(region)) {
      logDebug(`Skipping EKS cluster scan ${place}: previously denied by policy`);

      return { clusters: known };
    }

    // One signal covers the list and all descriptions, so 20 seconds is the limit for the region
    // and not for each request.
    const abortSignal = AbortSignal.timeout(timeForRegion);
    const { DescribeClusterCommand, EKSClient, paginateListClusters } = await import(
      "@aws-sdk/client-eks"
    );
    const options = await di.inject(getAwsClientOptionsInjectionToken)(profileName, region);
    const client = new EKSClient(options);
    // Only the descriptions use this client, since they are one request per cluster where the list
    // takes one per page.
    const patientClient = new EKSClient({ ...options, ...patience });
    let pages: readonly (readonly string[] | undefined)[];

    try {
      logInfo(`Fetching EKS clusters ${place}`);
      pages = await Array.fromAsync(
        paginateListClusters({ client }, {}, { abortSignal }),
        ({ clusters }) => clusters,
      );
    } catch (error) {
      logError(`Failed to list EKS clusters ${place}`, error);

      if (isRefusedByPolicy(error)) {
        markDenied(region, error);
      } else {
        await refreshIfExpired(profileName, error);
      }

      // Thrown instead of returning an empty list, which would say that the clusters are gone. The
      // cause keeps what AWS said.
      throw new Error("Failed to list EKS clusters", { cause: error });
    }

    const names = pages.flatMap((page) => page ?? []);
    logInfo(`Successfully fetched EKS clusters ${place}, count ${names.length}`);

    // A page without a list is a failure, an empty page is not: pages of ["a"] and undefined
    // throw, while a single empty page means no clusters.
    if (pages.includes(undefined)) {
      logError(`No EKS clusters ${place}`);

      throw new Error("Failed to list EKS clusters");
    }

    const missing: string[] = [];
    // Holds only the latest error, which then speaks for all the missing clusters.
    let reason: unknown;

    const describe = withConcurrencyLimit(describedAtOnce)(async (name: string) => {
      const before = known.find((each) => each.name === name);

      try {
        const { cluster } = await patientClient.send(new DescribeClusterCommand({ name }), {
          abortSignal,
        });
        const arn = cluster?.arn ?? "";
        const id = getPredictableId(arn, profileName);
        const found = { id, arn, name, region, filePath: await getKubeconfigPath(id) };

        // Comes before the test for an endpoint, so a new cluster is shown at once, though no
        // kubeconfig is written for it yet.
        if (cluster?.status === "CREATING") {
          return { ...found, isInCreation: true };
        }

        // Without an address the earlier entry stays. One that was in creation is dropped, or it
        // would go on being shown as such after AWS reports another status.
        if (!cluster?.endpoint) {
          return before?.isInCreation ? undefined : before;
        }

        updateKubeconfig(profileName, found, cluster);

        return found;
      } catch (error) {
        logError(`Failed to describe EKS cluster ${name}`, error);

        // A cluster that was known stays in the list and so is not missing. If "b" can't be
        // described, the problem names it only when it was not known.
        if (!before) {
          missing.push(name);
          reason = error;
        }

        return before;
      }
    });

    // Each description catches its own errors, so one failure does not reject the whole. The
    // results keep the order of the names.
    const described = await Promise.all(names.map(describe));

    return {
      clusters: described.filter((cluster) => cluster !== undefined),
      problem: describeMissing(missing, reason),
    };
  };
});
