import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import * as analyses from "./analyses.ts";
import * as argoCd from "./argo-cd.ts";
import * as experiment from "./experiment.ts";
import * as rollout from "./rollout.ts";

/** The kinds of Argo CD, which deploys what stands in repositories, and of Argo Rollouts. */
export const argoKubeObjectsFeature = getFeature({
  id: "argo-kube-objects",
  register: (di) => registerInjectablesFromModules(di, [analyses, argoCd, experiment, rollout]),
  dependencies: [kubeResourceFeature, kubeObjectStoreFeature],
});
