import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { KubeApi } from "./kube-api.ts";
import type { ResourceDescriptor } from "./kube-object.ts";

/** Every `KubeApi` of a cluster that belongs to a kind of Kubernetes itself. */
export const kubeApiInjectionToken = getInjectionToken2<(clusterId: string) => KubeApi>({
  id: "kube-api-injection-token",
  cardinality: "zero-or-many",
})();

/** One instance for each name and namespace. */
export const namespaceResourceDescriptorLifecycle =
  getKeyedSingletonLifecycleForObject<ResourceDescriptor>()("name", "namespace")();
export const clusterScopedResourceDescriptorLifecycle = namespaceResourceDescriptorLifecycle;
