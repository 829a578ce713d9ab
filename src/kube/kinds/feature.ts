import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as kinds from "./kinds.ts";

/** The built-in kinds of Kubernetes: what their objects tell, their APIs and stores, and what can be done. */
export const kubeKindsFeature = getFeature({
  id: "kube-kinds",
  register: (di) => registerInjectablesFromModules(di, Object.values(kinds)),
  dependencies: [internalProxyFeature, kubeResourceFeature, kubeObjectStoreFeature],
});
