import { computed } from "mobx";
import { type ComponentProps, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useSyncInject } from "#core/container/components/use-sync-inject.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { type MaybeReactive, maybeGet } from "#core/utilities/reactive/reactive.ts";
import { isDefined, noop } from "#core/utilities/values/defined.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  allNamespacesInjectionToken,
  type ClusterTab,
  clusterTabLifecycle,
} from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { Div } from "#ui/elements/elements.ts";

type Stores = BaseKubeObjectStore | readonly BaseKubeObjectStore[];

/** The stores that a page needs besides the one that it lists, for its path. */
export const kubeListViewDependentStoreInjectionToken = getInjectionToken<
  MaybePromise<MaybeReactive<Stores | undefined>>,
  ClusterTab
>({ id: "kube-list-view-dependent-store" });

export const kubeListViewDependentStoreLifecycle = clusterTabLifecycle;

type View = ClusterTab & { readonly resource: string };

export const kubeListViewDependentStoresLifecycle = getKeyedSingletonLifecycleForObject<View>()(
  "resource",
  "clusterId",
  "tabId",
)();

export const kubeListViewDependentStoresInjectable = getInjectable({
  id: "kube-list-view-dependent-stores",
  lifecycle: kubeListViewDependentStoresLifecycle,
  instantiate: (di, { resource, ...tab }: View) => {
    const contributions = di.inject(computedInjectManySettledInjectionToken)(
      kubeListViewDependentStoreInjectionToken.for(resource),
      tab,
    );

    return computed(() =>
      contributions
        .get()
        .map((stores) => maybeGet(stores))
        .filter(isDefined)
        .flat()
        // The page shows the rest to who may not see all of it.
        .filter(({ mayBeListed }) => mayBeListed),
    );
  },
});

/** Keeps stores current while the component is shown that calls it. They should stay the same list. */
export const useCurrentStores = (
  clusterId: string,
  stores: MaybeReactive<readonly BaseKubeObjectStore[]>,
  isOfAllNamespaces = false,
): void => {
  const subscribing = useSyncInject(subscribeStoresInjectionToken, { clusterId });
  const allNamespaces = useInject(allNamespacesInjectionToken, clusterId);

  useEffect(() => {
    let unsubscribe = noop;
    let isGone = false;

    void subscribing.then((subscribe) => {
      if (!isGone) {
        unsubscribe = subscribe(
          stores,
          isOfAllNamespaces ? { namespaces: allNamespaces } : undefined,
        );
      }
    });

    return () => {
      isGone = true;
      unsubscribe();
    };
  }, [stores, subscribing, allNamespaces, isOfAllNamespaces]);
};

/** The frame of a cluster's page. While it is shown, the stores are kept current that its path depends on. */
export const ClusterPage = ({
  clusterId,
  resource,
  tabId,
  isOfAllNamespaces,
  ...props
}: ComponentProps<typeof Div> &
  View & {
    /** Whatever the user has chosen for his lists. */
    readonly isOfAllNamespaces?: boolean;
  }) => {
  useCurrentStores(
    clusterId,
    useSyncInject(kubeListViewDependentStoresInjectable, { clusterId, resource, tabId }),
    isOfAllNamespaces,
  );

  return (
    <Div $flex={{ direction: "vertical" }} $height="full" $overflow={{ y: "auto" }} {...props} />
  );
};
