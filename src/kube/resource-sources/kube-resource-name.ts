/*
 * Provides the name of a kind of resource, which `getKubeResourceName` works out from the
 * `apiBase` of the request and nothing else.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  getKubeResourceName,
  kubeResourceNameInjectionToken,
  kubeResourceNameLifecycle,
} from "#kube/kind-registry/display-names/contracts.ts";

export const kubeResourceNameInjectable = getInjectable({
  id: "kube-resource-name",
  injectionToken: kubeResourceNameInjectionToken,
  lifecycle: kubeResourceNameLifecycle,
  instantiate: (_di, { apiBase }) => getKubeResourceName(apiBase),
});
