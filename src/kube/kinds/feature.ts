import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as deployment from "./deployment/deployment.ts";
import * as pod from "./pod/pod.ts";

/** The built-in kinds of Kubernetes: what their objects tell, and their APIs and stores in each cluster. */
export const kubeKindsFeature = getFeature({
  id: "kube-kinds",
  register: (di) => registerInjectablesFromModules(di, [deployment, pod]),
  dependencies: [kubeObjectStoreFeature],
});
