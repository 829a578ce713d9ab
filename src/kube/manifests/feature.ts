import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { clusterKubectlFeature } from "#kube/kubectl/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as resourceStack from "./resource-stack.ts";
import * as runKubectl from "./run-kubectl.ts";

/** Brings manifests into clusters by kubectl, one by one or as stacks that leave together again. */
export const resourceStackFeature = getFeature({
  id: "resource-stack",
  register: (di) => registerInjectablesFromModules(di, [runKubectl, resourceStack]),
  dependencies: [clusterKubectlFeature, varsFeature, fsFeature],
});
