import { getFeature } from "#core/container/features/feature.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import { localKubeconfigEntityDeclarationInjectable } from "./declaration.ts";

/** The folder of the clusters that kubeconfigs on the user's disk name. */
export const localKubernetesClusterContextsFeature = getFeature({
  id: "local-kubernetes-cluster-contexts",
  register: (di) => di.register(localKubeconfigEntityDeclarationInjectable),
  dependencies: [entityAggregatorFeature],
});
