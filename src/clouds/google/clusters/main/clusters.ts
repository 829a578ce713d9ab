/*
 * Lists the GKE clusters of a project and keeps a kubeconfig for each. A fetch looks up the
 * account and the project, asks Google with the account's refresh token, and notes the outcome as
 * a state of the account or a failure of the project. As either can change while the request runs,
 * the outcome counts only if both are still the same objects. Kubeconfigs are then written in the
 * background, and the clusters are returned without waiting for them.
 */
import { runInAction } from "mobx";
import {
  getCloudKubeconfigPathInjectionToken,
  writeCloudKubeconfigInjectionToken,
} from "#clouds/accounts/main/contracts.ts";
import {
  gkeAccountAuthStatesInjectionToken,
  gkeAccountsStateInjectionToken,
  gkeProjectListingFailuresInjectionToken,
  gkeProjectsStateInjectionToken,
  oauthUser,
  recordGkeAccountAuthState,
  recordGkeProjectListingFailure,
} from "#clouds/google/contracts.ts";
import { explainGkeError, isGkeSignInRequiredError } from "#clouds/google/errors/contracts.ts";
import { createGoogleClientInjectionToken } from "#clouds/google/sign-in/main/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { getNameBasedUuid } from "#core/utilities/texts/name-based-uuid.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getFolderOfGkeKubeconfigs } from "./accounts.ts";

/** What the user keeps about a cluster is kept under its id, so this never changes. */
const gkeUuidNamespace = "3d5b1c52-6a0e-4f0b-8a55-0c7f0d3e9b27";

/**
 * What is left of a listed cluster once its fields have been checked. Only the certificate may
 * still be missing.
 */
type GkeCluster = {
  readonly id: string;
  readonly name: string;
  readonly location: string;
  readonly endpoint: string;
  /** A PEM text in base64. Missing where the system trusts the endpoint by itself. */
  readonly caCertificate: string | undefined;
  readonly selfLink: string;
};

/**
 * Everything is optional, as the answer comes from the network and its type is only asserted.
 */
type Listing = {
  readonly clusters?: readonly ListedCluster[];
  /** Those that have not answered Google. */
  readonly missingZones?: readonly string[];
};

/** In the words of the API. */
type ListedCluster = {
  readonly name?: string;
  readonly location?: string;
  readonly status?: string;
  readonly endpoint?: string;
  readonly selfLink?: string;
  readonly masterAuth?: { readonly clusterCaCertificate?: string };
  readonly controlPlaneEndpointsConfig?: {
    readonly dnsEndpointConfig?: {
      readonly endpoint?: string;
      readonly allowExternalTraffic?: boolean;
    };
  };
};

/** Google changes clusters while they work. Those that are being made or taken away are none. */
const runningStatuses = ["RUNNING", "RECONCILING", "DEGRADED"];

/** The clusters of a project that run, wherever they are. */
export const listGkeClustersInjectable = make("list-gke-clusters", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);

  // Gives a list of one or none, so that flatMap drops the clusters that can't be used.
  const toCluster = (cluster: ListedCluster): readonly GkeCluster[] => {
    const { name, location, selfLink, masterAuth, controlPlaneEndpointsConfig } = cluster;
    const { endpoint: dnsEndpoint, allowExternalTraffic } =
      controlPlaneEndpointsConfig?.dnsEndpointConfig ?? {};
    // Its certificate is one that all systems know.
    const trustedEndpoint = allowExternalTraffic ? dnsEndpoint : undefined;
    // The DNS endpoint wins if it is there and open to external traffic, and then no certificate
    // is kept. If external traffic is off, or the name is missing, the cluster's own endpoint is
    // taken together with its certificate.
    const endpoint = trustedEndpoint || cluster.endpoint;
    const caCertificate = trustedEndpoint ? undefined : masterAuth?.clusterCaCertificate;

    // A certificate is required only for the cluster's own endpoint, since without it that server
    // could not be verified.
    if (name && location && endpoint && selfLink && (trustedEndpoint || caCertificate)) {
      // The same link gives the same id in every listing and after every start, so a cluster keeps
      // its id without a table of ids being stored.
      const id = getNameBasedUuid(selfLink, gkeUuidNamespace);

      return [{ id, name, location, endpoint, caCertificate, selfLink }];
    }

    // Collects the names of the empty fields for the log. A cluster with neither an endpoint nor a
    // certificate yields "endpoint, caCertificate".
    const missing = Object.entries({
      name,
      location,
      endpoint,
      selfLink,
      caCertificate: trustedEndpoint || caCertificate,
    }).flatMap(([field, value]) => (value ? [] : field));
    logWarning(
      `GKE Container API: Skipping cluster ${selfLink || name || "<unnamed>"} with missing required fields: ${missing.join(", ")}`,
    );

    return [];
  };

  return async (refreshToken: string, projectId: string): Promise<readonly GkeCluster[]> => {
    try {
      const client = await di.inject(createGoogleClientInjectionToken)({ refreshToken });
      // The dash in place of a location asks for all zones and regions in one request.
      const { data } = await client.request<Listing>({
        url: `https://container.googleapis.com/v1/projects/${encodeURIComponent(projectId)}/locations/-/clusters`,
      });

      // Where there are no clusters, Google leaves them out. Anything else is the answer of a proxy, or half of one.
      if (!isObject(data) || !Array.isArray(data.clusters ?? [])) {
        throw new Error("Google has answered without a list");
      }

      // A partial list would make the clusters in the silent zones look deleted, so the whole
      // listing fails instead.
      if (data.missingZones?.length) {
        throw new Error(`Google can't tell what is in ${data.missingZones.join(", ")}`);
      }

      // The status is looked at first, so a cluster that is still being made, and may lack an
      // endpoint, causes no warning. One without a status drops out here too.
      return (data.clusters ?? [])
        .filter(({ status = "" }) => runningStatuses.includes(status))
        .flatMap(toCluster);
    } catch (error) {
      const message = `GKE Container API: ${formatUnknownError(error)}`;
      di.inject(logErrorInjectionToken)(message);

      // The message gets a prefix for the log and the user, while the cause keeps the original
      // error within reach of whoever has to classify it.
      throw new Error(message, { cause: error });
    }
  };
});

export const gkeKubeconfigPathForInjectable = make(
  "gke-kubeconfig-path-for",
  (di) => (clusterId: string, projectId: string) =>
    di.inject(getCloudKubeconfigPathInjectionToken)(
      clusterId,
      getFolderOfGkeKubeconfigs(projectId),
    ),
);

type Wanted = { readonly projectId: string; readonly isWanted: () => boolean };

/**
 * Nobody waits for this write, so a failure is logged here and doesn't reach the listing.
 */
export const updateGkeKubeconfigInjectable = make("update-gke-kubeconfig", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("update-gke-kubeconfig")(
    async (accountId: string, cluster: GkeCluster, { projectId, isWanted }: Wanted) => {
      // The file holds a command that fetches a token for the account, not the refresh token
      // itself. The check goes along because the project may be removed or changed between the
      // listing and the write.
      const written = await di.inject(writeCloudKubeconfigInjectionToken)({
        id: cluster.id,
        folder: getFolderOfGkeKubeconfigs(projectId),
        contextName: cluster.selfLink,
        server: `https://${cluster.endpoint}`,
        certificateAuthorityData: cluster.caCertificate,
        tokenCommand: ["get-gke-token", accountId],
        isWanted,
      });

      if (!written.isOk) {
        di.inject(logErrorInjectionToken)(
          `Failed to update kubeconfig for GKE cluster ${cluster.name}`,
          written.error,
        );
      }
    },
  ),
);

/** Lists the clusters of a project by an account, and notes how that went. */
export const fetchGkeClustersInjectable = make("fetch-gke-clusters", (di) => {
  const listGkeClusters = di.inject(listGkeClustersInjectable);
  const logInfo = di.inject(logInfoInjectionToken);

  // Logs and returns the error instead of throwing it. With the throw at the call, TypeScript
  // knows that the code after it has an account.
  const fail = (message: string) => {
    di.inject(logErrorInjectionToken)(message);

    return new Error(message);
  };

  const fetchGkeClusters = async (
    accountId: string,
    projectId: string,
  ): Promise<readonly GkeCluster[]> => {
    // Both stores are awaited before the account and the project are read, so the two come from
    // the same moment.
    const accounts = await di.inject(gkeAccountsStateInjectionToken);
    const projects = await di.inject(gkeProjectsStateInjectionToken);
    const authStates = di.inject(gkeAccountAuthStatesInjectionToken);
    const failures = di.inject(gkeProjectListingFailuresInjectionToken);
    const account = accounts.get(accountId);

    if (!account) {
      throw fail(`GKE account ${accountId} not found`);
    }

    if (account.authType !== oauthUser) {
      throw fail(`GKE account ${accountId} is not an OAuth account`);
    }

    logInfo(`Fetching GKE clusters for project ${projectId}`);
    const project = projects.get(projectId);

    /** Neither the project nor its account has changed since. */
    const isWanted = () =>
      project?.accountId === accountId &&
      projects.get(projectId) === project &&
      accounts.get(accountId) === account;

    let clusters: readonly GkeCluster[];

    try {
      clusters = await listGkeClusters(account.refreshToken, projectId);
    } catch (error) {
      // A failure of an outdated request is still thrown but not noted, or it would mark an
      // account that has meanwhile been signed in again.
      if (isWanted()) {
        // A lost sign-in concerns all projects of the account and is noted there. Other failures
        // belong to this project alone.
        if (isGkeSignInRequiredError(error)) {
          recordGkeAccountAuthState(authStates, accountId, { kind: "sign-in-required" });
        } else {
          recordGkeProjectListingFailure(failures, projectId, explainGkeError(error));
        }
      }

      throw error;
    }

    // If a rename has replaced the project's object but the account is the same, the clusters are
    // listed again with the new objects. If the project now belongs to another account, or either
    // is gone, the result is empty.
    if (!isWanted()) {
      logInfo(
        `GKE project ${projectId} or its account changed while its clusters were listed; discarding them`,
      );

      // It may just have been renamed, or the user has signed in again.
      return projects.get(projectId)?.accountId === accountId && accounts.has(accountId)
        ? fetchGkeClusters(accountId, projectId)
        : [];
    }

    // Success clears both notes, as an earlier failure would otherwise stay visible beside a fresh
    // list.
    recordGkeAccountAuthState(authStates, accountId, { kind: "ok" });
    runInAction(() => failures.delete(projectId));
    logInfo(`Successfully fetched ${clusters.length} GKE clusters for project ${projectId}`);

    for (const cluster of clusters) {
      // Each write gets the check of this very fetch, so a later change of the project or account
      // also shows in writes that are still under way.
      di.inject(updateGkeKubeconfigInjectable)(accountId, cluster, { projectId, isWanted });
    }

    return clusters;
  };

  return fetchGkeClusters;
});
