/*
 * Binds the ids of the clusters in view to persisted state under the key "clusters-in-view", with
 * an empty observable set to begin with.
 */
import { provide } from "#core/container/injectable.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { clustersInViewInjectionToken } from "./contracts.ts";

export const clustersInViewInjectable = provide(clustersInViewInjectionToken, (di) =>
  di.inject(getPersistedInjectionToken)("clusters-in-view", createObservableSet<string>()),
);
