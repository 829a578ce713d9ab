import { pick } from "es-toolkit";
import { computed, type IComputedValue, observable } from "mobx";
import type { FactoryFor } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, lifecycleEnum } from "#core/container/injectable.ts";
import { getInjectionToken, type InjectionToken } from "#core/container/injection-token.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { whileObserved } from "#core/utilities/reactive/while-observed.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { allNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import {
  kubeObjectStoreLifecycle,
  type StoreParameter,
  subscribeStoresInjectionToken,
} from "#kube/stores/contracts.ts";

type StoreTokens = readonly InjectionToken<MaybePromise<BaseKubeObjectStore>, StoreParameter>[];

type StoresOf<Tokens extends StoreTokens> = {
  [Index in keyof Tokens]: Awaited<ReturnType<FactoryFor<Tokens[Index]>>>;
};

type Declaration<Tokens extends StoreTokens, Name extends string, Found> = {
  readonly id: string;
  /** What has to be said to find it. With "namespace" among them, only that one is loaded. */
  readonly names: readonly Name[];
  /** Where it is found. They are loaded and current while anybody observes what was found. */
  readonly stores: Tokens;
  readonly find: (stores: StoresOf<Tokens>, names: Readonly<Record<Name, string>>) => Found;
  /** Leaves it to others to load the stores. */
  readonly isPassive?: boolean;
  readonly equals?: (left: Found, right: Found) => boolean;
};

/**
 * Declares what can be found in the stores of a cluster by some names:
 *
 *     const pods = await di.inject(podsByNodeInjectionToken, { clusterId, node: "worker-1" });
 *
 * Who asks for many, as the rows of a table do, waits only once:
 *
 *     const getPods = await di.inject(podsByNodeForInjectionToken, { clusterId });
 *     getPods({ node: "worker-1" });
 */
export const declareIndex = <const Tokens extends StoreTokens, const Name extends string, Found>({
  id,
  names,
  stores: tokens,
  find,
  isPassive = false,
  equals,
}: Declaration<Tokens, Name, Found>) => {
  type Names = Readonly<Record<Name, string>>;

  const forInjectionToken = getInjectionToken<
    Promise<(names: Names) => IComputedValue<Found>>,
    StoreParameter
  >({ id: `${id}-for` });

  const injectionToken = getInjectionToken<Promise<IComputedValue<Found>>, StoreParameter & Names>({
    id,
  });

  return getInjectableBunch({
    forInjectionToken,
    injectionToken,

    finder: getInjectable({
      id: `${id}-for`,
      injectionToken: forInjectionToken,
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: async (di, { clusterId }: StoreParameter) => {
        const stores = await Promise.all(tokens.map((token) => di.inject(token, { clusterId })));
        const subscribeStores = await di.inject(subscribeStoresInjectionToken, { clusterId });
        const allNamespaces = di.inject(allNamespacesInjectionToken, clusterId);
        const known = di.inject(clusterKnownResourcesInjectionToken, clusterId);
        // Not every cluster has all kinds, nor may everybody see them. What it serves is known once it is
        // connected.
        const served = computed(() =>
          stores.filter(
            ({ api, mayBeListed }) =>
              mayBeListed && (known.size === 0 || known.has(toResourcePath(api.apiBase) ?? "")),
          ),
        );

        const getValue = (given: Names) => {
          const value = computed(() => find(stores as StoresOf<Tokens>, given), {
            ...(equals && { equals }),
          });

          // The user may look at others, or at none.
          const { namespace } = given as { readonly namespace?: string };
          const namespaces = namespace ? observable.box([namespace]) : allNamespaces;

          return isPassive
            ? value
            : whileObserved(value, () => subscribeStores(served, { namespaces }));
        };

        const values = new Map<string, IComputedValue<Found>>();

        return (given: Names) => {
          // Whole objects may be given that have these names.
          const own = pick(given, names);

          return getOrInsertWith(values, JSON.stringify(own), () => getValue(own));
        };
      },
    }),

    found: getInjectable({
      id,
      injectionToken,
      lifecycle: lifecycleEnum.transient,
      instantiate: async (di, { clusterId, ...given }: StoreParameter & Names) =>
        (await di.inject(forInjectionToken, { clusterId }))(given as unknown as Names),
    }),
  });
};
