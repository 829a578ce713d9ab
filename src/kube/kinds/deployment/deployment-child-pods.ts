/*
 * Finds the pods of a deployment by joining two stores. The index takes a name and a namespace,
 * looks the deployment up, narrows the pods to that namespace and keeps those that carry the
 * labels of its pod template. Owner references play no part in it.
 */
import type { KubeObject } from "#kube/api/kube-object.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { byLabels } from "#kube/stores/base-store.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import { declareIndex } from "../declare-index.ts";
import { type Deployment, deploymentStoreInjectionToken } from "./deployment.ts";

/** By the labels that it gives them, so that those of all its replica sets count. */
const isChildPodOf = (deployment: Deployment) => {
  // Worked out once for each deployment, so the returned predicate doesn't read the template again
  // for each pod.
  const hasLabels = byLabels(deployment.getTemplate().metadata?.labels ?? {});

  return (pod: KubeObject) => pod.getNs() === deployment.getNs() && hasLabels(pod);
};

export const deploymentChildPods = declareIndex({
  id: "deployment-child-pods",
  names: ["name", "namespace"],
  stores: [deploymentStoreInjectionToken, podStoreInjectionToken],
  find: ([deployments, pods], { name, namespace }) => {
    const deployment = deployments.getByName(name, namespace);

    // A deployment that its store doesn't hold gives an empty list, not an error.
    return deployment ? getItemsByNamespace(pods, namespace).filter(isChildPodOf(deployment)) : [];
  },
});

export const deploymentChildPodsInjectionToken = deploymentChildPods.injectionToken;
export const deploymentChildPodsForInjectionToken = deploymentChildPods.forInjectionToken;
