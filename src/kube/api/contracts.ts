import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { KubeApi } from "./kube-api.ts";

/** Every `KubeApi` of a cluster that belongs to a kind of Kubernetes itself. */
export const kubeApiInjectionToken = getInjectionToken2<(clusterId: string) => KubeApi>({
  id: "kube-api-injection-token",
  cardinality: "zero-or-many",
})();
