import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getInjectionToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import type { KubeObject, ResourceDescriptor } from "#kube/api/kube-object.ts";
import type { KubeResourceKind, KubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { ObjectReference } from "#kube/stores/api-manager.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";
import { getDetailsPanelKind, openDetailsPanelInjectionToken } from "./panels/contracts.ts";

// The details of an object of a cluster, in the panel beside a list

export type ShownKubeObject = { readonly clusterId: string; readonly selfLink: string };

/** The path of the object that the panel of a tab shows, if it shows one. */
export const selfLinkOfKubeObjectInDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<{ readonly selfLink: string } | undefined>
>({ id: "self-link-of-kube-object-in-details-panel", cardinality: "one" })();

type Show<Parameters extends readonly unknown[]> = Promise<
  (...parameters: Parameters) => Promise<void>
>;

/** Shows an object, or closes the panel if it shows that one already. */
export const toggleKubeObjectDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => Show<[object: ShownKubeObject]>
>({ id: "toggle-kube-object-details-panel", cardinality: "one" })();

export const showKubeObjectDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => Show<[object: ShownKubeObject]>
>({ id: "show-kube-object-details-panel", cardinality: "one" })();

export const hideKubeObjectDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => Show<[]>
>({ id: "hide-kube-object-details-panel", cardinality: "one" })();

/** A function that shows the details of an object that others name, as events do. */
export const showKubeDetailsPanelForRefInjectionToken = getInjectionToken2<
  (tab: ClusterTab) => Show<[reference: ObjectReference]>
>({ id: "show-kube-details-panel-for-ref", cardinality: "one" })();

// The same for who knows the cluster only: where the user is, if that is a list of the cluster. Otherwise the
// list of the object's kind opens.

export const showKubeDetailsPanelWithAutoDetectionInjectionToken = getInjectionToken2<
  (clusterId: string) => Show<[selfLink: string]>
>({ id: "show-kube-details-panel-with-auto-detection", cardinality: "one" })();

export const showKubeDetailsPanelForRefWithAutoDetectionInjectionToken = getInjectionToken2<
  (clusterId: string) => Show<[reference: ObjectReference]>
>({ id: "show-kube-details-panel-for-ref-with-auto-detection", cardinality: "one" })();

/** With a self link, the panel stays if it has come to show another object. */
export const hideKubeDetailsPanelWithAutoDetectionInjectionToken = getInjectionToken2<
  (clusterId: string) => Show<[selfLink?: string]>
>({ id: "hide-kube-details-panel-with-auto-detection", cardinality: "one" })();

export type KubeDetailsPanelEvent = ShownKubeObject & {
  /** The path of the page that the tab shows. */
  readonly resource: string;
  readonly tabId: string;
};

/** The actions beside the title of an object's details. */
export const kubeObjectToolbarMenuComponentInjectionToken = getInjectionToken<
  ComponentType<ClusterTab & { readonly object: KubeObject }>
>({ id: "kube-object-toolbar-menu-component" });

/** Called whenever a panel begins to show an object. */
export const onShowKubeDetailsPanelInjectionToken = getInjectionToken2<
  () => (event: KubeDetailsPanelEvent) => unknown
>({ id: "on-show-kube-details-panel", cardinality: "zero-or-many" })();

/** Called whenever a panel is closed that has shown an object. */
export const onHideKubeDetailsPanelInjectionToken = getInjectionToken2<
  () => (event: KubeDetailsPanelEvent) => unknown
>({ id: "on-hide-kube-details-panel", cardinality: "zero-or-many" })();

/** An object of a kind that is known only while the application runs. */
export type KubeResourceDetailsParams = {
  readonly clusterId: string;
  readonly kind: KubeResourceKind;
  readonly apiVersion: KubernetesApiVersion;
  readonly ref: ResourceDescriptor;
};

export const kubeResourceDetailsPanelKind =
  getDetailsPanelKind<KubeResourceDetailsParams>()("kube-resource-details");

/** Shows an object beside the tab in front. */
export const openKubeResourceDetailsPanelInjectionToken = openDetailsPanelInjectionToken
  .for(kubeResourceDetailsPanelKind)
  .for([]);

export const kubeResourceDetailsNavigationTargetKind =
  getNavigationTargetKind<KubeResourceDetailsParams>()("kube-resource-details");

/** Takes the user to an object, connecting its cluster first. Rejects if the cluster has no such object. */
export const navigateToKubeResourceDetailsInjectionToken = navigateToInjectionToken.for(
  kubeResourceDetailsNavigationTargetKind,
);
