/*
 * Lists the clusters of an Azure subscription for all who watch it and sees to a kubeconfig for
 * each. A listing gets access for the tenant, asks Azure for the clusters and starts the writing
 * of each kubeconfig without waiting for it. The writing needs the certificate authority of the
 * cluster, which is requested once and then kept in a persisted map by tenant and host. Where a
 * kubeconfig fails, this is logged and the listing stands.
 */
import { observable, runInAction } from "mobx";
import {
  followListing,
  getCloudKubeconfigPathInjectionToken,
  writeCloudKubeconfigInjectionToken,
} from "#clouds/accounts/main/contracts.ts";
import { organizationsStateInjectionToken } from "#clouds/azure/sign-in/contracts.ts";
import {
  getAzureAccessInjectionToken,
  listFromAzureInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import {
  logErrorInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult, unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { getNameBasedUuid } from "#core/utilities/texts/name-based-uuid.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { extractCertificateAuthority, fetchCredentialsInjectable } from "./cluster-credentials.ts";
import {
  azureCertificateAuthoritiesInjectionToken,
  azureReloadSignalsInjectionToken,
  getFolderOfAzureKubeconfigs,
} from "./contracts.ts";
import { noteAzureListingInjectable } from "./listing-failures.ts";
import { noteSignInNeededInjectable } from "./tenants.ts";

/** What the user keeps about a cluster is kept under its id, so this never changes. */
const azureAksUuidNamespace = "8a4f3c0e-5f0b-4b7e-9d7c-2f1f6f0f4a11";

type ManagedCluster = {
  readonly id?: string;
  readonly name?: string;
  readonly location?: string;
  readonly fqdn?: string;
  readonly privateFqdn?: string;
};

/** The same in the API's own words. */
type ListedCluster = Pick<ManagedCluster, "id" | "name" | "location"> & {
  readonly properties?: { readonly fqdn?: string; readonly privateFQDN?: string };
};

/**
 * Lifts the host names out of `properties` and renames `privateFQDN`. Spreading undefined or an
 * empty text adds nothing, so a host name that is missing leaves no key behind.
 */
const toManagedCluster = ({ properties = {}, ...cluster }: ListedCluster): ManagedCluster => ({
  ...cluster,
  ...(properties.fqdn && { fqdn: properties.fqdn }),
  ...(properties.privateFQDN && { privateFqdn: properties.privateFQDN }),
});

type AksCluster = {
  readonly id: string;
  readonly name: string;
  readonly location: string;
  /**
   * Undefined where the id names no group. The cluster is listed all the same, but gets no
   * kubeconfig.
   */
  readonly resourceGroupName: string | undefined;
  /** Of its kubeconfig. */
  readonly filePath: string;
};

/** The resource group in an id of Azure, which writes "resourcegroups" as well as "resourceGroups". */
export const extractResourceGroupFromId = (id: string): string | undefined =>
  /\/resourceGroups\/([^/]+)/i.exec(id)?.[1];

export const azureCertificateAuthoritiesInjectable = provide(
  azureCertificateAuthoritiesInjectionToken,
  (di) =>
    di
      .inject(getPersistedInjectionToken)(
        ["azure", "certificate-authorities"],
        observable.map<string, string>([], { deep: false }),
      )
      .promise(),
);

type Place = { readonly tenantId: string; readonly subscriptionId: string };

/**
 * Gives the authority in base64, or undefined where the kubeconfig from Azure has none. A failed
 * request or an unreadable answer throws, so the caller has to catch.
 */
export const getCertificateAuthorityInjectable = make(
  "get-azure-certificate-authority",
  (di) =>
    async (
      host: string,
      { tenantId, subscriptionId }: Place,
      { name = "", id = "" }: ManagedCluster,
    ) => {
      const kept = await di.inject(azureCertificateAuthoritiesInjectionToken);
      // A cluster that is made anew by the same name has another host.
      const key = `${tenantId}-${host}`;
      const known = kept.get(key);

      // Ends here for a known cluster, before any token or credential is requested. Since the
      // listing is repeated every minute, this spares a request for each cluster each time.
      if (known) {
        return known;
      }

      const { credential, cloud } = await di.inject(getAzureAccessInjectionToken)(tenantId);
      const token = await credential.getToken(cloud.managementScope);
      const answer = unwrapResult(
        await di.inject(fetchCredentialsInjectable)(
          {
            subscriptionId,
            resourceGroupName: extractResourceGroupFromId(id) ?? "",
            clusterName: name,
            token: token?.token ?? "",
            managementEndpoint: cloud.managementEndpoint,
          },
          "listClusterUserCredential",
        ),
      );
      const authority = extractCertificateAuthority(unwrapResult(await answer.json()));

      // A missing authority is not kept, so the next listing asks for it again.
      if (authority) {
        runInAction(() => kept.set(key, authority));
      }

      return authority;
    },
);

export const updateAksKubeconfigInjectable = make("update-aks-kubeconfig", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);

  // Gives an error result where the cluster lacks what a kubeconfig needs: a name, a resource
  // group or a host. Other failures may throw and are caught by the caller.
  const write = async (clusterId: string, place: Place, cluster: ManagedCluster) => {
    const { name, id = "", fqdn, privateFqdn } = cluster;
    const resourceGroupName = extractResourceGroupFromId(id);
    // The public host goes first, and the private one serves clusters without it. With `||` an
    // empty text is passed over as well.
    const host = fqdn || privateFqdn;

    if (!name) {
      return result.error("Cluster name is missing");
    }

    if (!resourceGroupName) {
      return result.error(`Failed to extract resource group from cluster.id: ${id}`);
    }

    if (!host) {
      logWarning(`[AKS] Cluster FQDN is missing for cluster "${name}" (id: ${id})`);

      return result.error("Cluster FQDN is missing");
    }

    // Fetched before the slow request for the authority, so that `isWanted` can look into the map
    // at once when it is called.
    const organizations = await di.inject(organizationsStateInjectionToken);
    const authority = await withTryForResult(di.inject(getCertificateAuthorityInjectable))(
      host,
      place,
      cluster,
    );

    // Not a reason to stop: the kubeconfig is then written without an authority, as
    // `unwrapResultOrUndefined` gives undefined for the error.
    if (!authority.isOk) {
      logError(`Failed to get the certificate authority of AKS cluster ${name}`, authority.error);
    }

    return di.inject(writeCloudKubeconfigInjectionToken)({
      id: clusterId,
      folder: getFolderOfAzureKubeconfigs(place.tenantId),
      contextName: clusterId,
      server: `https://${host}`,
      certificateAuthorityData: unwrapResultOrUndefined(authority),
      tokenCommand: [
        "get-aks-token",
        name,
        resourceGroupName,
        place.subscriptionId,
        place.tenantId,
      ],
      // A function and not a value, because the organization may be removed while the authority is
      // being fetched. The answer is then that of the moment of asking, and no file need be
      // written for an organization that is gone.
      isWanted: () => organizations.has(place.tenantId),
    });
  };

  return di.inject(withOrphanPromiseForInjectionToken)("update-aks-kubeconfig")(
    async (clusterId: string, place: Place, cluster: ManagedCluster) => {
      // Turns whatever is thrown into an error result, so that thrown and returned errors are
      // logged in one place. Nobody waits for this promise, so nobody else could handle a
      // rejection.
      const written = await write(clusterId, place, cluster).catch(result.error);

      if (!written.isOk) {
        logError(`Failed to update kubeconfig for AKS cluster ${cluster.name}`, written.error);
      }
    },
  );
});

export const listAksClustersInjectable = make("list-aks-clusters", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);
  const updateKubeconfig = di.inject(updateAksKubeconfigInjectable);

  return async (place: Place): Promise<readonly AksCluster[]> => {
    const { tenantId, subscriptionId } = place;
    const { credential, cloud } = await di.inject(getAzureAccessInjectionToken)(tenantId);
    // The listing runs inside this call, so that a failure can be noted for the tenant whose
    // sign-in it used. If the listing fails, no cluster is handled at all.
    const clusters = await di.inject(noteSignInNeededInjectable)(tenantId, () =>
      di.inject(listFromAzureInjectionToken)<ListedCluster>(
        credential,
        cloud,
        `/subscriptions/${encodeURIComponent(subscriptionId)}/providers/Microsoft.ContainerService/managedClusters?api-version=2023-01-01`,
      ),
    );
    logInfo(
      `Successfully fetched AKS clusters for subscription ${subscriptionId}, count ${clusters.length}`,
    );

    const listed = clusters.map(toManagedCluster).map(async (cluster) => {
      const { id, name = "Unknown", location = "" } = cluster;

      if (!id) {
        logError(`Missing cluster.id for AKS cluster ${name}, skipping`);

        // An empty array vanishes in `flat` below, which drops this cluster and keeps the others:
        // [[], a] becomes [a].
        return [];
      }

      // Derived from Azure's id alone, so the same cluster gets the same id in each listing and
      // after each restart.
      const clusterId = getNameBasedUuid(id, azureAksUuidNamespace);
      // Not awaited, so a slow credential request does not hold up the list. `filePath` may thus
      // name a file that is still to be written.
      updateKubeconfig(clusterId, place, cluster);

      return {
        id: clusterId,
        name,
        location,
        resourceGroupName: extractResourceGroupFromId(id),
        filePath: await di.inject(getCloudKubeconfigPathInjectionToken)(
          clusterId,
          getFolderOfAzureKubeconfigs(tenantId),
        ),
      };
    });

    // The clusters are worked on side by side, yet `Promise.all` keeps them in Azure's order.
    return (await Promise.all(listed)).flat();
  };
});

/**
 * Makes "tenant-one sub-one" of the two ids. The space parts them again later, so neither may
 * contain one.
 */
export const toSubscriptionId = ({ tenantId, subscriptionId }: Place): string =>
  `${tenantId} ${subscriptionId}`;

/**
 * The clusters of a subscription, by `toSubscriptionId`. All who watch some of them share the listing, which is
 * repeated every minute.
 */
export const clustersOfAzureSubscriptionInjectable = getInjectable({
  id: "clusters-of-azure-subscription",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, id: string) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const { resourceGroups: signal } = di.inject(azureReloadSignalsInjectionToken);
    // Undoes `toSubscriptionId`. The key is a single text because the keyed lifecycle finds the
    // shared instance by it.
    const [tenantId = "", subscriptionId = ""] = id.split(" ");

    return followListing(
      async () => {
        // Both are read for the sake of being observed; their values do not matter. They have to
        // be read before the first await, since MobX does not track what is read after it, and the
        // listing would then not be repeated.
        minute.get();
        signal.get();

        return di.inject(listAksClustersInjectable)({ tenantId, subscriptionId });
      },
      di.inject(noteAzureListingInjectable)(
        subscriptionId,
        `Failed to fetch AKS clusters for subscription ${subscriptionId}`,
      ),
    );
  },
});
