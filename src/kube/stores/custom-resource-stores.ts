/*
 * Splits custom resource stores into namespaced and cluster-wide classes, which add no members to
 * their base classes and only default the object type to KubeObject.
 */
import type { KubeObject } from "#kube/api/kube-object.ts";
import { NamespacedKubeObjectStore } from "./namespaced-store.ts";
import { NonNamespacedKubeObjectStore } from "./non-namespaced-store.ts";

// The stores of kinds that only the cluster knows

export class NamespacedCustomResourceStore<
  SomeObject extends KubeObject = KubeObject,
> extends NamespacedKubeObjectStore<SomeObject> {}

export class NonNamespacedCustomResourceStore<
  SomeObject extends KubeObject = KubeObject,
> extends NonNamespacedKubeObjectStore<SomeObject> {}
