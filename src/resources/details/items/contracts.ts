import type { Container, ContainerPort, ServicePort } from "kubernetes-types/core/v1.d.ts";
import type { ComponentType } from "react";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { Service } from "#kube/kinds/service/service.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";

// What features add to the details of objects: a tree of items. Below the root stand groups of tabs, in a tab
// its content. An item shows only while everything above it does.

/** The props of everything that is drawn for an object. */
export type DetailsProps<SomeObject extends KubeObject = KubeObject> = ClusterTab & {
  readonly object: SomeObject;
};

/** The parent of groups. The properties stand there at 0, the events at 40. */
export const rootOfDetailItems = "root";

/** The parent of rows among the properties. Those that all objects have stand between 10 and 69. */
export const propertiesOfDetailItems = "kube-object-properties";

export type KubeObjectDetailItem = {
  readonly id: string;
  readonly parentId: string;
  readonly orderNumber: number;
  /** The title of a tab. */
  readonly label?: string | undefined;
  /** A group of tabs has none. That of a tab is `TabChildren`. */
  readonly Component?: ComponentType<DetailsProps<never>> | undefined;
  readonly isEnabled: Reactive<boolean>;
};

type OfTab = { readonly tabId: string };

export const kubeObjectDetailItemInjectionToken = getInjectionToken<
  Promise<KubeObjectDetailItem>,
  OfTab
>({ id: "kube-object-detail-item" });

/**
 * Adds an item:
 *
 *     export const gatewayListenersInjectable = getKubeObjectDetailItemInjectable(
 *       "gateway-listeners",
 *       async (di, { tabId }) => ({
 *         parentId: "gateway-listeners-tab",
 *         orderNumber: 10,
 *         Component: GatewayListeners,
 *         isEnabled: await di.inject(currentObjectIsOfKindInjectionToken, { kinds, tabId }),
 *       }),
 *     );
 */
export const getKubeObjectDetailItemInjectable = (
  id: string,
  instantiate: (di: Di, tab: OfTab) => Promise<Omit<KubeObjectDetailItem, "id">>,
) =>
  getInjectable({
    id,
    injectionToken: kubeObjectDetailItemInjectionToken,
    lifecycle: getKeyedSingletonLifecycleForObject<OfTab>()("tabId")(),
    instantiate: async (di, tab: OfTab) => ({ id, ...(await instantiate(di, tab)) }),
  });

export const getSectionGroupKubeObjectDetailItemInjectable = (
  id: string,
  instantiate: (
    di: Di,
    tab: OfTab,
  ) => Promise<Pick<KubeObjectDetailItem, "parentId" | "orderNumber" | "isEnabled">>,
) => getKubeObjectDetailItemInjectable(id, instantiate);

export type KindOfVersion = { readonly kind: string; readonly apiVersion: string };
type KindsInTab = OfTab & { readonly kinds: readonly KindOfVersion[] };

/** Whether the details of a tab show an object of one of the kinds. */
export const currentObjectIsOfKindInjectionToken = getInjectionToken2<
  (kinds: KindsInTab) => Promise<Reactive<boolean>>
>({ id: "current-object-is-of-kind", cardinality: "one" })();

export const currentObjectIsNotOfKindInjectionToken = getInjectionToken2<
  (kinds: KindsInTab) => Promise<Reactive<boolean>>
>({ id: "current-object-is-not-of-kind", cardinality: "one" })();

// Parts of the details that features further up bring

type MetricsProps = ClusterTab & { readonly name: string; readonly uid: string };
export type NamespacedMetricsProps = MetricsProps & { readonly namespace: string };

/** The metrics of the objects of a kind: `namespacedDetailsMetricsInjectionToken.for(podKind)` */
export const namespacedDetailsMetricsInjectionToken = getInjectionToken2<
  () => ComponentType<NamespacedMetricsProps>
>({ id: "namespaced-details-metrics", cardinality: "zero-or-many" })();

export const nonNamespacedDetailsMetricsInjectionToken = getInjectionToken2<
  () => ComponentType<MetricsProps>
>({ id: "non-namespaced-details-metrics", cardinality: "zero-or-many" })();

/** The metrics of a container of a pod. */
export const podDetailsContainerMetricsInjectionToken = getInjectionToken2<
  () => ComponentType<NamespacedMetricsProps & { readonly container: Container["name"] }>
>({ id: "pod-details-container-metrics", cardinality: "zero-or-many" })();

const getPodListColumnToken = (id: string) =>
  getInjectionToken<ListColumn<Pod>, ClusterTab>({ id });

// Columns for the lists of pods in the details of other objects, one for each cluster: `kubeListScopeLifecycle`
export const applicationPodDetailsListColumnInjectionToken = getPodListColumnToken(
  "application-pod-details-list-column",
);
export const deploymentPodDetailsListColumnInjectionToken = getPodListColumnToken(
  "deployment-pod-details-list-column",
);
export const nodePodDetailsListColumnInjectionToken = getPodListColumnToken(
  "node-pod-details-list-column",
);
/** The columns for the pods of all other objects. */
export const sharedPodDetailsListColumnInjectionToken = getPodListColumnToken(
  "shared-pod-details-list-column",
);

/** A port of a container, with what can be done with it. */
export const podContainerPortComponentInjectionToken = getInjectionToken2<
  () => ComponentType<{
    readonly clusterId: string;
    readonly pod: Pod;
    readonly port: ContainerPort;
  }>
>({ id: "pod-container-port-component", cardinality: "zero-or-one" })();

export const serviceDetailsPortComponentInjectionToken = getInjectionToken2<
  () => ComponentType<{
    readonly clusterId: string;
    readonly service: Service;
    readonly port: ServicePort;
  }>
>({ id: "service-details-port-component", cardinality: "zero-or-one" })();
