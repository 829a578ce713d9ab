/*
 * Opens an exec shell in a container of a pod when something navigates to it. The pod is read once
 * to settle which container is meant, then the tab is opened through the same token that the pod's
 * menu items use. Nothing is opened if the pod or the container is missing.
 */
import { computed } from "mobx";
import { readOnce } from "#core/subscribables/contracts.ts";
import { coreV1, kubeResourceInjectionToken, podKind } from "#kube/kind-registry/contracts.ts";
import { clusterIsConnected } from "#resources/tabs/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";
import {
  type PodShellNavigationParams,
  podShellNavigationTargetKind,
  showPodTerminalTabInjectionToken,
} from "../contracts.ts";

/** Lets extensions take the user to a shell in a container. Going back starts none anew. */
export const podShellNavigation = getNavigationTargetInjectableBunch({
  kind: podShellNavigationTargetKind,
  window: "application",
  preconditions: [clusterIsConnected],
  navigate: {
    consumptions: [kubeResourceInjectionToken, showPodTerminalTabInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, ref, container }: PodShellNavigationParams, signal) => {
        const pod = await readOnce(
          di.inject(kubeResourceInjectionToken)()(podKind, coreV1, clusterId, ref),
        );
        const containers = (pod?.spec?.containers ?? []) as readonly { readonly name: string }[];
        // Without a container in the parameters, the first one of the spec is taken.
        const containerName = container ?? containers[0]?.name;

        // A missing pod has an empty list, so it fails here too, and the message tells the two
        // cases apart.
        if (!containers.some(({ name }) => name === containerName) || !containerName) {
          throw new Error(
            pod
              ? `Pod "${ref.name}" has no container "${containerName}".`
              : `There is no pod "${ref.name}" in namespace "${ref.namespace}".`,
          );
        }

        // The read may have taken a while, and a navigation given up meanwhile must open no tab.
        signal.throwIfAborted();
        await di.inject(showPodTerminalTabInjectionToken)(clusterId)({
          podName: ref.name,
          namespace: ref.namespace,
          containerName,
          kubectlCmd: "exec",
        });
      },
  },
  isReachable: { instantiate: () => () => () => computed(() => false) },
  describe: ({ ref }) => `Shell of ${ref.name}`,
});
