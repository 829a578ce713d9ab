/*
 * Defines the stored Azure state: authentication records, organizations, overrides for
 * subscriptions, names of resource groups, and the removed organizations. Each store is an
 * observable collection registered under its own path below "azure", and consumers get the promise
 * of it, so they have to await it before they read or write.
 */
import { type ObservableMap, observable } from "mobx";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type AzureAuthenticationRecord,
  type AzureOrganization,
  type AzureSubscriptionOverride,
  authenticationRecordsInjectionToken,
  organizationsPersistedInjectionToken,
  organizationsStateInjectionToken,
  removedOrganizationsStateInjectionToken,
  resourceGroupsStateInjectionToken,
  subscriptionsStateInjectionToken,
} from "./contracts.ts";

/**
 * The maps are shallow: MobX reports entries that are set or deleted, but not changes inside a
 * value. To change an entry, set a new object under its key.
 */
const createMap = <Value>(): ObservableMap<string, Value> =>
  observable.map<string, Value>([], { deep: false });

/**
 * The persisted store and its promise are separate injectables, so that the promise below is taken
 * from this one store and the path is registered in one place.
 */
export const authenticationStatePersistedInjectable = make("authentication-state", (di) =>
  di.inject(getPersistedInjectionToken)(["azure", "auth"], createMap<AzureAuthenticationRecord>()),
);

export const authenticationRecordsStateInjectable = getInjectable({
  id: "authentication-records-state",
  injectionToken: authenticationRecordsInjectionToken,
  instantiate: (di) => di.inject(authenticationStatePersistedInjectable).promise(),
});

/**
 * Injected by itself where the store is wanted without waiting, while the state below gives the
 * promise of the same store.
 */
export const organizationsPersistedInjectable = provide(
  organizationsPersistedInjectionToken,
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["azure", "organizations"],
      createMap<AzureOrganization>(),
    ),
);

export const organizationsStateInjectable = provide(organizationsStateInjectionToken, (di) =>
  di.inject(organizationsPersistedInjectionToken).promise(),
);

export const subscriptionsStateInjectable = provide(subscriptionsStateInjectionToken, (di) =>
  di
    .inject(getPersistedInjectionToken)(
      ["azure", "subscriptions"],
      createMap<AzureSubscriptionOverride>(),
    )
    .promise(),
);

export const resourceGroupsStateInjectable = provide(resourceGroupsStateInjectionToken, (di) =>
  di
    .inject(getPersistedInjectionToken)(
      ["azure", "resource-groups"],
      createMap<{ readonly displayName: string }>(),
    )
    .promise(),
);

/**
 * A set is enough, as only the tenant ids count. A sign-in that names no tenant takes out the ids
 * it finds.
 */
export const removedOrganizationsStateInjectable = provide(
  removedOrganizationsStateInjectionToken,
  (di) =>
    di
      .inject(getPersistedInjectionToken)(
        ["azure", "removed-organizations"],
        observable.set<string>([], { deep: false }),
      )
      .promise(),
);
