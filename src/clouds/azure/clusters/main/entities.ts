/*
 * Builds the AKS tree of the catalog: organizations under the root, then subscriptions, resource
 * groups and clusters. An entity source names the kind above it as its parent and takes the tenant
 * and subscription ids from that parent's spec. Organizations and subscriptions are listed anew
 * every minute and on a reload signal, while the two lower levels both derive from the clusters
 * found in a subscription. Failed listings and needed sign-ins are kept in shared observable
 * state, which the status functions turn into phases and messages. The two upper sources show
 * children only while their parent's phase is available.
 */
import { uniq } from "es-toolkit";
import { computed, type IComputedValue } from "mobx";
import {
  followListing,
  getCloudRootInjectableBunch,
  orPlaceholder,
  toChildren,
} from "#clouds/accounts/main/contracts.ts";
import {
  type AzureOrganizationSpec,
  type AzureResourceGroupSpec,
  type AzureSubscriptionSpec,
  azureAksAddOrganizationPlaceholderKind,
  azureAksOrganizationKind,
  azureAksRootKind,
  azureOrganizationPhases,
  azureResourceGroupKind,
  azureSubscriptionKind,
  nameOfAzureOrganization,
} from "#clouds/azure/contracts.ts";
import {
  type AzureOrganization,
  authenticationRecordsInjectionToken,
  getResourceGroupKey,
  getSubscriptionKey,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
  resourceGroupsStateInjectionToken,
  subscriptionsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  azureSignInNeededInjectionToken,
  clientCredentialsCacheInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { createKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import {
  type ContributedEntity,
  createUnknown,
  type Entity,
  type EntityStatus,
  entityApiVersion,
  entitySourceInjectionToken,
  entityStatusSourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { clustersOfAzureSubscriptionInjectable, toSubscriptionId } from "./clusters.ts";
import {
  azureReloadSignalsInjectionToken,
  listAzureSubscriptionsInjectionToken,
  refreshTenantsInjectionToken,
} from "./contracts.ts";
import { azureListingFailuresInjectable, noteAzureListingInjectable } from "./listing-failures.ts";

/**
 * Used for the entities a source creates and for the parent kind the next source asks for, so the
 * two sides agree on both kind and API version.
 */
const toKind = (kind: string) => ({ apiVersion: entityApiVersion, kind });

export const azureAksRoot = getCloudRootInjectableBunch({
  kind: azureAksRootKind,
  sourceId: "azure-aks-root",
  id: "azure-aks-root",
  name: "AKS",
});

const addOrganizationPlaceholder = {
  kind: azureAksAddOrganizationPlaceholderKind,
  id: "azure-aks-add-organization",
  name: "Add organization",
};

/**
 * One shared object, so a computed that yields it again counts as unchanged for MobX and wakes no
 * observer.
 */
const available: EntityStatus = { phase: azureOrganizationPhases.available, reason: "" };

/** What failed is tried again every minute, so it remains available. */
const getStatusAfter = (failure: string | undefined): EntityStatus =>
  failure ? { ...available, reason: "Listing failed", message: failure } : available;

/** The status of an organization: what keeps it from being listed, if anything does. */
export const getStatusOfOrganizationInjectable = make("get-status-of-azure-organization", (di) => {
  const records = asReactive(di.inject(authenticationRecordsInjectionToken));
  const signInNeeded = di.inject(azureSignInNeededInjectionToken);
  const clientCredentials = di.inject(clientCredentialsCacheInjectionToken);
  const failures = di.inject(azureListingFailuresInjectable);

  // Client credentials are judged by the cache alone, whereas a sign-in is judged by its record
  // and by the marks for needed sign-ins. A failed listing is looked at last, since it leaves the
  // phase available and would otherwise hide that the user has to act.
  return ({ tenantId, auth }: AzureOrganization): EntityStatus => {
    if (auth.kind === OrganizationAuthKind.ClientCredentials) {
      return clientCredentials.has(tenantId)
        ? available
        : {
            phase: azureOrganizationPhases.secretNeeded,
            reason: "Secret needed",
            message: "The client secret is kept on no disk: enter it again",
          };
    }

    // Undefined until the records have loaded. The check below then skips the missing-record test,
    // so organizations don't ask for a sign-in merely because the records aren't there yet.
    const known = records.get();

    // A mark may stand under either id: refreshing the tenants notes it by the id of the
    // authentication record, listing the subscriptions by that of the tenant. Either one is enough
    // to ask for a sign-in.
    return (known && !known.has(auth.authRecordId)) ||
      signInNeeded.has(auth.authRecordId) ||
      signInNeeded.has(tenantId)
      ? {
          phase: azureOrganizationPhases.signInNeeded,
          reason: "Sign in required",
          message: "SSO required, click to login",
        }
      : getStatusAfter(failures.get(tenantId));
  };
});

/** Also who may not follow the list that a row comes from sees at once what has become of it. */
export const azureOrganizationStatusSourceInjectable = getInjectable({
  id: "azure-organization-entity-status-source",
  injectionToken: entityStatusSourceInjectionToken,
  instantiate: (di) => {
    const organizations = asReactive(di.inject(organizationsStateInjectionToken));
    const getStatus = di.inject(getStatusOfOrganizationInjectable);

    return {
      forEntityKind: toKind(azureAksOrganizationKind),
      // The id of an organization's entity is its tenant id, which is also the key of the stored
      // organizations. When no organization is found under it, as before the state has loaded, the
      // status is available.
      watchForEntityStatus: (tenantId) =>
        computed(() => {
          // Read inside the computed, so a change of the stored organization, for example of its
          // way to sign in, gives a new status.
          const organization = organizations.get()?.get(tenantId);

          return organization ? getStatus(organization) : available;
        }),
    };
  },
});

/**
 * Turns a failure noted under a subscription's id into the status of its row. With a failure under
 * "sub1", the row "rec1-sub1" ends with "-sub1" and shows the message; "rec1-sub2" doesn't match
 * and stays plainly available. The search goes through the whole map, so any change in it
 * recomputes the status.
 */
export const azureSubscriptionStatusSourceInjectable = getInjectable({
  id: "azure-subscription-entity-status-source",
  injectionToken: entityStatusSourceInjectionToken,
  instantiate: (di) => {
    const failures = di.inject(azureListingFailuresInjectable);

    return {
      forEntityKind: toKind(azureSubscriptionKind),
      // Its id begins with that of the sign-in which has found it.
      watchForEntityStatus: (id) =>
        computed(() =>
          getStatusAfter(
            Array.from(failures).find(([subscriptionId]) => id.endsWith(`-${subscriptionId}`))?.[1],
          ),
        ),
    };
  },
});

/**
 * A computed of its own, so that observers wake when the answer flips and not at every other
 * change of the entity. An entity without a status counts as not available.
 */
const isAvailable = (entity: IComputedValue<Entity>) =>
  computed(() => entity.get().status?.phase === azureOrganizationPhases.available);

/**
 * Lists the organizations under the root. Every listing runs refreshTenantsInjectable, which first
 * takes up newly found tenants and then gives back all stored organizations, so those added by
 * client credentials appear here too.
 */
export const azureOrganizationsEntitySourceInjectable = getInjectable({
  id: "azure-aks-organization-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const { organizations: signal } = di.inject(azureReloadSignalsInjectionToken);

    return {
      id: "azure-aks-organization",
      forParentEntityKind: toKind(azureAksRootKind),
      onlyWhileWatched: true,
      watchChildrenFor: ({ entity }) => {
        const isActive = isAvailable(entity);
        // The values of the minute and the signal are of no use here; reading them is what makes
        // the listing run again. Both reads must stay ahead of any await, because MobX tracks only
        // what is read synchronously. While a new listing is under way the last one remains
        // visible, so the tree doesn't empty every minute.
        const organizations = asyncComputed({
          getValueFromObservedPromise: async () => {
            minute.get();
            signal.get();

            return di.inject(refreshTenantsInjectionToken)();
          },
          betweenUpdates: "show-latest-value",
        }).value;

        return computed(() => {
          if (!isActive.get()) {
            return createUnknown();
          }

          // Stays undefined as long as there is no listing, which orPlaceholder receives as
          // something other than an empty array. The name falls back to the first two parts of the
          // tenant id: without a display name "1111-2222-3333" is shown as "1111-2222". The spec
          // keeps the display name as it was stored.
          const children = organizations.get()?.map((organization): ContributedEntity => {
            const { tenantId, auth, displayName } = organization;

            return {
              ...toKind(azureAksOrganizationKind),
              metadata: { id: tenantId, name: nameOfAzureOrganization(organization) },
              spec: { tenantId, auth, displayName } satisfies AzureOrganizationSpec,
            };
          });

          return orPlaceholder(children, addOrganizationPlaceholder);
        });
      },
    };
  },
});

/**
 * Lists the subscriptions of one organization. The stored overrides only change the name shown, so
 * renaming a subscription needs no new listing.
 */
export const azureSubscriptionsEntitySourceInjectable = getInjectable({
  id: "azure-subscription-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const { subscriptions: signal } = di.inject(azureReloadSignalsInjectionToken);
    const overrides = asReactive(di.inject(subscriptionsStateInjectionToken));

    return {
      id: "azure-subscription",
      forParentEntityKind: toKind(azureAksOrganizationKind),
      onlyWhileWatched: true,
      watchChildrenFor: ({ entity }) => {
        const isActive = isAvailable(entity);
        // Read once, outside the computed: the tenant is fixed for as long as these children are
        // watched, and the listing and its failure note are both bound to it.
        const { tenantId } = entity.get().spec as AzureOrganizationSpec;
        // The minute, the signal and the phase are all read before anything is awaited, so each of
        // them can start the listing again. How it went is noted under the tenant id, the key by
        // which getStatusOfOrganizationInjectable looks for failures.
        const subscriptions = followListing(
          async () => {
            minute.get();
            signal.get();

            // Nobody asks before the user has signed in again, and then at once.
            return isActive.get()
              ? di.inject(listAzureSubscriptionsInjectionToken)(tenantId)
              : undefined;
          },
          di.inject(noteAzureListingInjectable)(
            tenantId,
            `Failed to fetch subscriptions for tenant ${tenantId}`,
          ),
        );

        return computed(() => {
          // Read ahead of the check below, so that this computed goes on observing the listing
          // while the organization isn't available. After an early return MobX would drop that
          // dependency.
          const listed = subscriptions.get();

          if (!isActive.get()) {
            return createUnknown();
          }

          // The id joins the sign-in and the subscription, and the status source for subscriptions
          // relies on the latter standing at the end. For the name the first text that isn't empty
          // wins: the user's override, Azure's display name, the subscription id, then "Unknown".
          return toChildren(listed, (found) =>
            found.map(({ authRecordId, subscription: { subscriptionId = "", displayName } }) => ({
              ...toKind(azureSubscriptionKind),
              metadata: {
                id: `${authRecordId}-${subscriptionId}`,
                name:
                  overrides.get()?.get(getSubscriptionKey(tenantId, subscriptionId))?.subscription
                    .displayName ||
                  displayName ||
                  subscriptionId ||
                  "Unknown",
              },
              spec: { subscriptionId, displayName, tenantId } satisfies AzureSubscriptionSpec,
            })),
          );
        });
      },
    };
  },
});

/**
 * Derives the resource groups from the clusters of the subscription instead of asking Azure for
 * them, so a group without a cluster has no row.
 */
export const azureResourceGroupsEntitySourceInjectable = getInjectable({
  id: "azure-resource-group-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => {
    const overrides = asReactive(di.inject(resourceGroupsStateInjectionToken));

    return {
      id: "azure-resource-group",
      forParentEntityKind: toKind(azureSubscriptionKind),
      onlyWhileWatched: true,
      watchChildrenFor: ({ entity }) => {
        const { tenantId = "", subscriptionId } = entity.get().spec as AzureSubscriptionSpec;
        const clusters = di.inject(
          clustersOfAzureSubscriptionInjectable,
          toSubscriptionId({ tenantId, subscriptionId }),
        );

        // Clusters without a group name are dropped and each name is kept once, in the order of
        // first appearance: "a", "b", none, "a" gives "a", "b". The id begins with the
        // subscription because group names are unique only within one. The spec holds the real
        // name even when an override is shown, since the clusters are matched by it.
        return computed(() =>
          toChildren(clusters.get(), (found) =>
            uniq(found.flatMap(({ resourceGroupName }) => resourceGroupName ?? [])).map((name) => ({
              ...toKind(azureResourceGroupKind),
              metadata: {
                id: `${subscriptionId}-${name}`,
                name:
                  overrides.get()?.get(getResourceGroupKey(tenantId, subscriptionId, name))
                    ?.displayName || name,
              },
              spec: {
                resourceGroupName: name,
                subscriptionId,
                subscriptionName: entity.get().metadata.name,
                tenantId,
              } satisfies AzureResourceGroupSpec,
            })),
          ),
        );
      },
    };
  },
});

/**
 * Shows the clusters of one resource group by filtering those of its whole subscription, asked of
 * the same injectable as the groups themselves.
 */
export const azureClustersEntitySourceInjectable = getInjectable({
  id: "azure-aks-clusters-entity-source",
  injectionToken: entitySourceInjectionToken,
  instantiate: (di) => ({
    id: "azure-aks-clusters",
    forParentEntityKind: toKind(azureResourceGroupKind),
    onlyWhileWatched: true,
    watchChildrenFor: ({ entity }) => {
      // Taken once, as the ids and the real group name identify the place. What may be renamed is
      // read inside the computed instead.
      const place = entity.get().spec as AzureResourceGroupSpec;
      const clusters = di.inject(clustersOfAzureSubscriptionInjectable, toSubscriptionId(place));

      return computed(() => {
        // Read anew on each run, so that renaming the subscription reaches the origin of its
        // clusters, for example "Production/web" for the group "web".
        const { subscriptionName } = entity.get().spec as AzureResourceGroupSpec;

        // Group names are compared exactly, just as they were when the rows were made, so a
        // cluster lands under the row that its own group name produced.
        return toChildren(clusters.get(), (found) =>
          found
            .filter(({ resourceGroupName }) => resourceGroupName === place.resourceGroupName)
            .map(({ id, name, filePath, location }) =>
              createKubernetesClusterContext({
                metadata: { id, name },
                spec: {
                  contextName: id,
                  filePath,
                  origin: `${subscriptionName}/${place.resourceGroupName}`,
                  azureSubscriptionId: place.subscriptionId,
                  azureTenantId: place.tenantId,
                  azureLocation: location,
                },
              }),
            ),
        );
      });
    },
  }),
});
