import { observable } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

// What the user has of a shared cluster ends once he signs out, another signs in, or the platform says that it is no
// longer shared with him: main disconnects it, and the application window closes what it shows of it.

export type KnownSharedCluster = {
  /** Whom it is shared with. */
  readonly userId: string;
  readonly kubeconfigPath: string;
  /** Whether the user has lost it, and the application window is yet to close its tabs. */
  readonly hasLeft: boolean;
};

/** The shared clusters that something may be open of, by their ids. */
export const knownSharedClustersInjectable = make("known-shared-clusters", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["spaces", "known-clusters"],
    observable.map<string, KnownSharedCluster>([], { deep: false }),
    isObject,
  ),
);
