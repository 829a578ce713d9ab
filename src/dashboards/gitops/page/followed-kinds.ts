/*
 * Follows the objects of several kinds in one cluster and tells which of them can't be relied on.
 * followKinds narrows the stores in steps, from all to those whose kind is served and then to
 * those that may be listed. Items and loading state come from the last step, and the missing kinds
 * from the one before, as it still has the forbidden ones. getReasonOfMissingNumbers turns the
 * result into a text for some of the kinds.
 */
import { computed, type IComputedValue } from "mobx";
import type { Di } from "#core/container/di.ts";
import { whileObserved } from "#core/utilities/reactive/while-observed.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { getNameOfKind } from "#kube/kind-registry/display-names/contracts.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { allNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import {
  errorsOfStoreInjectionToken,
  subscribeStoresInjectionToken,
} from "#kube/stores/contracts.ts";

/** A kind that a dashboard can't tell of, or not for sure, and why. */
export type MissingKind = {
  readonly name: string;
  readonly why: "forbidden" | "failed" | "outdated";
};

export type FollowedKinds<Item extends KubeObject> = {
  /** The objects of all kinds and namespaces. */
  readonly items: IComputedValue<readonly Item[]>;
  /** Whether all have come that can. */
  readonly areLoaded: IComputedValue<boolean>;
  /**
   * Unlike the other two, this doesn't subscribe to the stores when observed. It tells what is
   * known so far.
   */
  readonly missing: IComputedValue<readonly MissingKind[]>;
};

/** The objects of some kinds, of which the cluster may lack any. They are kept current while somebody looks. */
export const followKinds = async <Item extends KubeObject>(
  di: Di,
  clusterId: string,
  kinds: readonly DeclaredKind<Item>[],
): Promise<FollowedKinds<Item>> => {
  const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });
  const namespaces = di.inject(allNamespacesInjectionToken, clusterId);
  const known = di.inject(clusterKnownResourcesInjectionToken, clusterId);
  const getErrors = di.inject(errorsOfStoreInjectionToken, clusterId);
  const stores = await Promise.all(
    kinds.map(async ({ kindClass, storeInjectionToken }) => ({
      kindClass,
      store: await di.inject(storeInjectionToken, { clusterId }),
    })),
  );

  // Computed, so a kind that the cluster comes to serve later joins without following anew.
  const served = computed(() =>
    stores.filter(({ kindClass }) => known.has(toResourcePath(kindClass.apiBase) ?? "")),
  );
  const readable = computed(() =>
    served
      .get()
      .map(({ store }) => store)
      .filter(({ mayBeListed }) => mayBeListed),
  );
  // Shared by items and areLoaded, so observing either one loads the stores. areLoaded also asks
  // for known resources: before any are there, no store is readable, and "every" on an empty list
  // would be true.
  const follow = () => subscribeStores(readable, { namespaces });

  return {
    items: whileObserved(
      computed(() => readable.get().flatMap((store) => store.items)),
      follow,
    ),
    areLoaded: whileObserved(
      computed(
        () =>
          known.size > 0 &&
          readable.get().every(({ isComplete, failedLoading }) => isComplete || failedLoading),
      ),
      follow,
    ),
    missing: computed(() =>
      served.get().flatMap(({ kindClass, store }): readonly MissingKind[] => {
        const name = getNameOfKind(kindClass);

        // The order matters, as a kind gets one reason at most: the lack of rights comes before a
        // failed load, and errors count only where neither applies.
        if (!store.mayBeListed) {
          return [{ name, why: "forbidden" }];
        }

        if (store.failedLoading) {
          return [{ name, why: "failed" }];
        }

        return getErrors(store).length > 0 ? [{ name, why: "outdated" }] : [];
      }),
    ),
  };
};

/** Why the number of objects of some kinds is not known, or nothing where it is. */
export const getReasonOfMissingNumbers = (
  { areLoaded, missing }: Pick<FollowedKinds<never>, "areLoaded" | "missing">,
  kinds: readonly { readonly kind: string; readonly apiBase: string }[],
): string | undefined => {
  // Gives one entry for each asked kind, undefined where nothing is wrong with it.
  const reasons = kinds.map(
    (kindClass) => missing.get().find(({ name }) => name === getNameOfKind(kindClass))?.why,
  );

  // Also true for no kinds at all, so callers should pass at least one.
  if (reasons.every((why) => why === "forbidden")) {
    return "You have no right to list them";
  }

  // Reached with mixed reasons, such as one kind forbidden and one failed. A single kind without
  // trouble leads on to the loading state.
  if (reasons.every((why) => why !== undefined)) {
    return "Could not be loaded";
  }

  return areLoaded.get() ? undefined : "Loading…";
};
