/*
 * Holds the tokens of the replaceable views, all made by `getViewToken`. The type argument fixes
 * the props that a registered component has to accept, and the text is the token's id. Views of a
 * whole object take `DetailsProps`, those of a part or a list take `ClusterTab` with that value,
 * and three take no tab at all. With the cardinality "zero-or-one", a token may stay without a
 * component, but two on the same one are not allowed.
 */
import type { Container, EndpointSubset, Toleration } from "kubernetes-types/core/v1.d.ts";
import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { ClusterRoleBinding } from "#kube/kinds/cluster-role-binding/cluster-role-binding.ts";
import type { ConfigMap } from "#kube/kinds/config-map/config-map.ts";
import type { CustomResourceDefinition } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import type { Endpoints } from "#kube/kinds/endpoints/endpoints.ts";
import type { HorizontalPodAutoscaler } from "#kube/kinds/horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import type { Ingress } from "#kube/kinds/ingress/ingress.ts";
import type { Node } from "#kube/kinds/node/node.ts";
import type { PersistentVolume } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { PodSecurityPolicy } from "#kube/kinds/pod-security-policy/pod-security-policy.ts";
import type { ResourceQuota } from "#kube/kinds/resource-quota/resource-quota.ts";
import type { RoleBinding } from "#kube/kinds/role-binding/role-binding.ts";
import type { Secret } from "#kube/kinds/secret/secret.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "./contracts.ts";

// Views in the details of built-in kinds. A component that is registered on the token of one is drawn in its
// place:
//
//     provide(secretDataDetailsComponentInjectionToken, () => ({ object, clusterId }) => …)

const getViewToken = <Props extends object>(id: string) =>
  getInjectionToken2<() => ComponentType<Props>>({ id, cardinality: "zero-or-one" })();

/**
 * Bindings of cluster roles and of roles have separate tokens, so a component that should replace
 * both views has to be registered twice.
 */
export const clusterRoleBindingDetailsBindingsComponentInjectionToken = getViewToken<
  DetailsProps<ClusterRoleBinding>
>("cluster-role-binding-details-bindings-component");

export const roleBindingDetailsBindingsComponentInjectionToken = getViewToken<
  DetailsProps<RoleBinding>
>("role-binding-details-bindings-component");

/**
 * Besides the object, the component is told which field to read. The type admits "data" alone, so
 * `binaryData` cannot be asked for.
 */
export const configMapDataDetailsComponentInjectionToken = getViewToken<
  DetailsProps<ConfigMap> & {
    /** The field whose texts are shown. */
    readonly configMapDataProperty: "data";
  }
>("config-map-data-details-component");

/**
 * The component is handed the whole `Secret`, values included, and not only the names of its keys.
 */
export const secretDataDetailsComponentInjectionToken = getViewToken<DetailsProps<Secret>>(
  "secret-data-details-component",
);

export const customResourceDefinitionPrinterColumnsComponentInjectionToken = getViewToken<
  DetailsProps<CustomResourceDefinition>
>("custom-resource-definition-printer-columns-component");

/**
 * Takes one subset and not the whole `Endpoints` object, which can hold several, each with its own
 * addresses and ports.
 */
export const endpointDetailsSubsetComponentInjectionToken = getViewToken<
  ClusterTab & { readonly subset: EndpointSubset }
>("endpoint-details-subset-component");

/**
 * Gets the whole autoscaler, because the targets stand in its spec and the current values in its
 * status.
 */
export const horizontalPodAutoscalerMetricsComponentInjectionToken = getViewToken<
  DetailsProps<HorizontalPodAutoscaler>
>("horizontal-pod-autoscaler-metrics-component");

/** The addresses of its load balancers. */
export const ingressDetailsPointsComponentInjectionToken = getViewToken<DetailsProps<Ingress>>(
  "ingress-details-points-component",
);

export const ingressDetailsRulesComponentInjectionToken = getViewToken<DetailsProps<Ingress>>(
  "ingress-details-rules-component",
);

/**
 * Both lists of a node's resources share this token, so a replacement has to handle either value
 * of `type`.
 */
export const nodeDetailsResourcesInjectionToken = getViewToken<{
  /**
   * Capacity is all that the node has; allocatable is the share of it that pods can use.
   */
  readonly type: "capacity" | "allocatable";
  readonly node: Node;
}>("node-details-resources");

/**
 * The pod comes along because a `Container` is only the specification; its state and restarts
 * stand in the pod's status.
 */
export const podDetailsContainerInjectionToken = getViewToken<
  ClusterTab & { readonly pod: Pod; readonly container: Container }
>("pod-details-container");

/** The pods that belong to an object. */
export const podDetailsListComponentInjectionToken = getViewToken<
  ClusterTab & { readonly pods: readonly Pod[] }
>("pod-details-list-component");

export const podSecurityPolicyAllowedHostPathsComponentInjectionToken = getViewToken<
  DetailsProps<PodSecurityPolicy>
>("pod-security-policy-allowed-host-paths-component");

/**
 * Just the list, without the object or the tab it belongs to, so a component that needs either
 * cannot get it from here.
 */
type Tolerations = { readonly tolerations: readonly Toleration[] };

export const podTolerationsInjectionToken = getViewToken<Tolerations>("pod-tolerations");

/**
 * The props are those of `podTolerationsInjectionToken`, so one component fits both, but it has to
 * be registered on each.
 */
export const runtimeClassTolerationsComponentInjectionToken = getViewToken<Tolerations>(
  "runtime-class-tolerations-component",
);

export const resourceQuotaScopeSelectorTableComponentInjectionToken = getViewToken<
  DetailsProps<ResourceQuota>
>("resource-quota-scope-selector-table-component");

/**
 * `endpoints` has to be passed but may be undefined, so a component must also cope with having
 * none to show.
 */
export const serviceDetailsEndpointComponentInjectionToken = getViewToken<
  ClusterTab & { readonly endpoints: Endpoints | undefined }
>("service-details-endpoint-component");

/**
 * The array is read-only: a component that sorts the volumes has to copy it first.
 */
export const volumeDetailsListComponentInjectionToken = getViewToken<
  ClusterTab & { readonly persistentVolumes: readonly PersistentVolume[] }
>("volume-details-list-component");
