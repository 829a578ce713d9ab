import type { IComputedValue } from "mobx";
import { type ComponentType, createContext, use } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import type { Instantiable } from "#core/container/instantiable.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import type { ClusterContextSpec } from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import type { KubeResourceKind } from "#kube/kind-registry/contracts.ts";
import {
  getNavigationTargetInjectableBunch,
  type NavigationTargetKind,
} from "#workspace/navigation/contracts.ts";

// Tabs of the main view that show a page of a cluster, such as its pods. The page is named by a path like that
// of the API, without a version: "/api/pods", "/apis/apps/deployments", "/helm/releases".

export const kubernetesResourceKindTabType = "kubernetes-resource";

export type KubernetesResourceTabData = { readonly clusterId: string; readonly resource: string };

/** Rejects for a tab without data. */
export const kubernetesResourceKindTabDataInjectionToken = getInjectionToken2<
  (tabId: string) => Promise<KubernetesResourceTabData>
>({ id: "kubernetes-resource-kind-tab-data", cardinality: "one" })();

export const kubernetesResourceKindTabDataReactiveInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<KubernetesResourceTabData | undefined>
>({ id: "kubernetes-resource-kind-tab-data-reactive", cardinality: "one" })();

/** Only then a tab without data is known to have none. */
export const kubernetesResourceKindTabDataHasLoadedReactiveInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>(
    "kubernetes-resource-kind-tab-data-has-loaded-reactive",
  );

/** Shows a page in the tab that the next preview takes the place of, and gives the id of the tab. */
export const showEphemeralTabInjectionToken = getServiceInjectionToken<
  Promise<(page: KubernetesResourceTabData) => Promise<string>>
>("show-ephemeral-kubernetes-resource-tab");

/** Shows a page in a tab that stays. */
export const showTabInjectionToken = getServiceInjectionToken<
  Promise<(page: KubernetesResourceTabData) => Promise<string>>
>("show-kubernetes-resource-tab");

export const closeAllTabsForClusterInjectionToken = getServiceInjectionToken<
  Promise<(clusterId: string) => Promise<void>>
>("close-all-tabs-for-cluster");

// The tab in front, while it shows a page of a cluster

export type ClusterTabInFront = KubernetesResourceTabData & { readonly tabId: string };

export const selectedClusterTabInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<ClusterTabInFront | undefined>>>(
    "selected-cluster-tab",
  );

/** Its cluster, as the catalog has it. */
export const activeClusterEntityForSelectedTabInjectionToken = getServiceInjectionToken<
  IComputedValue<Entity<ClusterContextSpec> | undefined>
>("active-cluster-entity-for-selected-tab");

// Places to navigate to that are in a cluster

type InCluster = { readonly clusterId: string };

/** A precondition of such places. */
export const clusterIsConnected: Instantiable<() => (place: InCluster) => Promise<void>> = {
  consumptions: [connectClusterInjectionToken],
  instantiate:
    (di) =>
    () =>
    ({ clusterId }) =>
      di.inject(connectClusterInjectionToken)(clusterId),
};

/** Leads to a page that every cluster has. */
export const getClusterPageNavigationBunch = ({
  kind,
  resource,
  title,
}: {
  readonly kind: NavigationTargetKind<InCluster>;
  readonly resource: string;
  readonly title: string;
}) =>
  getNavigationTargetInjectableBunch({
    kind,
    preconditions: [clusterIsConnected],
    navigate: {
      consumptions: [showEphemeralTabInjectionToken],
      instantiate:
        (di) =>
        () =>
        async ({ clusterId }) => {
          const showTab = await di.inject(showEphemeralTabInjectionToken)();
          await showTab({ clusterId, resource });
        },
    },
    describe: () => title,
  });

// The lists of kinds

type ShowList = () => Promise<string>;

/** Shows the list of a kind as a preview: `di.inject(showKubeResourceTabInjectionToken.for(podKind), clusterId)` */
export const showKubeResourceTabInjectionToken = getInjectionToken<ShowList, string>({
  id: "show-kube-resource-tab",
});

/** The same in a tab that stays. */
export const showPersistedKubeResourceTabInjectionToken = getInjectionToken<ShowList, string>({
  id: "show-persisted-kube-resource-tab",
});

/** Tells where the list of a kind is: `getShowKubeResourceTabBunch({ kind: podKind, resource: "/api/pods" })` */
export const getShowKubeResourceTabBunch = ({
  kind,
  resource,
}: {
  readonly kind: KubeResourceKind;
  readonly resource: string;
}) => {
  const showTabToken = showKubeResourceTabInjectionToken.for(kind);
  const showPersistedTabToken = showPersistedKubeResourceTabInjectionToken.for(kind);

  return getInjectableBunch({
    showTabInjectionToken: showTabToken,
    showPersistedTabInjectionToken: showPersistedTabToken,
    _private: getInjectableBunch({
      ephemeralInjectable: getInjectable({
        id: `show-${kind}-tab`,
        injectionToken: showTabToken,
        lifecycle: getKeyedSingletonLifecycle<string>(),
        instantiate: (di, clusterId: string) => async () =>
          (await di.inject(showEphemeralTabInjectionToken))({ clusterId, resource }),
      }),
      persistedInjectable: getInjectable({
        id: `show-${kind}-persisted-tab`,
        injectionToken: showPersistedTabToken,
        lifecycle: getKeyedSingletonLifecycle<string>(),
        instantiate: (di, clusterId: string) => async () =>
          (await di.inject(showTabInjectionToken))({ clusterId, resource }),
      }),
    }),
  });
};

// What such a tab shows

export type KubernetesResourcePageProps = KubernetesResourceTabData & { readonly tabId: string };

/**
 * The page of a path:
 *
 *     export const podsPage = getInjectable2({
 *       id: "pods-page",
 *       injectionToken: kubernetesResourceComponentInjectionToken.for("/api/pods"),
 *       instantiate: () => () => PodList,
 *     });
 */
export const kubernetesResourceComponentInjectionToken = getInjectionToken2<
  () => ComponentType<KubernetesResourcePageProps>
>({ id: "kubernetes-resource-component", cardinality: "zero-or-many" })((resource: string) =>
  getInjectionToken2<() => ComponentType<KubernetesResourcePageProps>>({
    id: `kubernetes-resource-component-${resource}`,
    speciality: resource,
    cardinality: "zero-or-one",
  })(),
);

/** A page for paths that have none of their own. Of the enabled ones, that with the lowest number is shown. */
export type KubernetesResourceFallbackComponent = {
  readonly Component: ComponentType<KubernetesResourcePageProps>;
  readonly isEnabled: (page: KubernetesResourcePageProps) => Reactive<boolean>;
  readonly orderNumber: number;
};

export const kubernetesResourceFallbackComponentInjectionToken = getInjectionToken2<
  () => KubernetesResourceFallbackComponent
>({ id: "kubernetes-resource-fallback-component", cardinality: "zero-or-many" })();

/** Drawn after the page of every such tab. */
export const kubernetesResourceSiblingComponentInjectionToken = getInjectionToken2<
  () => ComponentType<KubernetesResourcePageProps>
>({ id: "kubernetes-resource-sibling-component", cardinality: "zero-or-many" })();

/** Whether a tab shows a fallback though its path has a page. Read reactively. */
export const preferGenericRendererForTabInjectionToken = getServiceInjectionToken<
  (tabId: string) => boolean
>("prefer-generic-renderer-for-tab");

export const setPreferGenericRendererForTabInjectionToken = getServiceInjectionToken<
  (tabId: string, isPreferred: boolean | undefined) => void
>("set-prefer-generic-renderer-for-tab");

/** The path of the page that the component is in. */
export const currentKubeResourceContext = createContext<string | undefined>(undefined);

export const useCurrentKubeResource = (): string | undefined => use(currentKubeResourceContext);

// For going back and forward

/** Called as soon as another page of a cluster is in front in the application window. */
export const onImmediateClusterTabChangeToken = getInjectionToken2<
  () => Promise<(page: KubernetesResourceTabData) => unknown>
>({ id: "on-immediate-cluster-tab-change", cardinality: "zero-or-many" })();

/** Whether the navigator shows the page, where the user may have drilled into something. */
export const isKubernetesResourceInDrilledInEntityInjectionToken = getInjectionToken2<
  (page: KubernetesResourceTabData) => IComputedValue<boolean>
>({ id: "is-kubernetes-resource-in-drilled-in-entity", cardinality: "one" })();

export type TabInHistory = KubernetesResourceTabData & { readonly tabId: string };

/** Whether the user can come back to a tab, or at least to the page that it has shown. */
export const isReachableInHistoryInjectionToken = getInjectionToken2<
  (tab: TabInHistory) => IComputedValue<boolean>
>({ id: "is-reachable-in-history", cardinality: "one" })();

/** Brings a tab to the front, or its page where the tab is gone. Gives the id of the tab that is there then. */
export const tabForHistoryInjectionToken =
  getServiceInjectionToken<(tab: TabInHistory) => Promise<string>>("tab-for-history");
