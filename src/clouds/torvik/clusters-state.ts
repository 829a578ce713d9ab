/*
 * Provides the persisted Torvik clusters as an observable map that starts out empty.
 */
import { observable } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { type TorvikCluster, torvikClustersPersistedInjectionToken } from "./contracts.ts";

/**
 * The map is shallow: MobX notices set and delete, but no change inside a cluster, so replace the
 * whole entry.
 */
export const torvikClustersPersistedInjectable = provide(
  torvikClustersPersistedInjectionToken,
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["torvik", "clusters"],
      observable.map<string, TorvikCluster>([], { deep: false }),
      isObject,
    ),
);
