import { once } from "es-toolkit";
import { runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import {
  clusterImagePullSecretPreferenceInjectionToken,
  clusterNodeShellImagePreferenceInjectionToken,
} from "#kube/clusters/preferences/contracts.ts";
import { getNodeInjectionToken } from "#kube/kinds/node/node.ts";
import { podApiInjectionToken } from "#kube/kinds/pod/pod.ts";
import {
  deleteNodeShellPodInjectable,
  nodeShellNamespace as namespace,
  nodeShellPodsOfClusterInjectable,
  openNodeShellPodsInjectable,
} from "./open-pods.ts";
import { longestLife, type NodeShellStrategy, selectNodeShellStrategy } from "./strategies.ts";
import { waitForRunningPodInjectable } from "./wait-for-running-pod.ts";

/** Creates a pod through which a shell gets onto a node itself. */
export const prepareNodeShellInjectable = getInjectable({
  id: "prepare-node-shell",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const logger = di.inject(prefixedLoggerInjectable, "NODE-SHELL");
    const podApi = di.inject(podApiInjectionToken, clusterId);
    const getNode = di.inject(getNodeInjectionToken, clusterId);
    const waitForRunningPod = di.inject(waitForRunningPodInjectable, clusterId);
    const ownImage = di.inject(clusterNodeShellImagePreferenceInjectionToken, clusterId);
    const pullSecret = di.inject(clusterImagePullSecretPreferenceInjectionToken, clusterId);
    const openPods = di.inject(openNodeShellPodsInjectable);
    const podsOfCluster = di.inject(nodeShellPodsOfClusterInjectable, clusterId);
    const deletePod = di.inject(deleteNodeShellPodInjectable, clusterId);

    const getSpec = (nodeName: string, { defaultImage, command }: NodeShellStrategy) => ({
      nodeName,
      restartPolicy: "Never",
      // Whatever keeps us from removing it.
      activeDeadlineSeconds: longestLife,
      terminationGracePeriodSeconds: 0,
      hostPID: true,
      hostIPC: true,
      hostNetwork: true,
      tolerations: [{ operator: "Exists" }],
      priorityClassName: "system-node-critical",
      containers: [
        {
          name: "shell",
          image: ownImage.get() || defaultImage,
          securityContext: { privileged: true },
          ...command,
        },
      ],
      imagePullSecrets: pullSecret.get() ? [{ name: pullSecret.get() }] : [],
    });

    return async ({
      nodeName,
      write,
      signal,
    }: {
      readonly nodeName: string;
      /** Shows the user how it goes. */
      readonly write: (text: string) => void;
      readonly signal: AbortSignal;
    }) => {
      const node = await getNode({ desc: { name: nodeName } });
      const { strategy, matched } = selectNodeShellStrategy(node.isOk ? node.value : undefined);

      if (!matched) {
        logger.warn(
          "[NODE-SHELL-SESSION]: could not determine node OS, falling back with assumption of linux",
        );
      }

      signal.throwIfAborted();
      const name = `node-shell-${di.inject(getRandomIdInjectionToken)()}`;
      write(`Creating node shell pod on node "${nodeName}"...\r\n`);

      const names = await podsOfCluster.promise();
      runInAction(() => names.add(name));
      const creating = podApi.create({ name, namespace }, { spec: getSpec(nodeName, strategy) });

      const removePod = once(async () => {
        try {
          // Until then there would be nothing to delete.
          await creating.catch(() => {});
          await deletePod(name);
        } catch (error) {
          logger.warn("failed to remove pod shell", error);
        } finally {
          openPods.delete(name);
        }
      });

      openPods.set(name, { clusterId, remove: removePod });
      const stopListening = onAbort(signal, () => void removePod());

      try {
        await creating;
        await waitForRunningPod(
          { name, namespace, onProgress: (text) => write(`${text}\r\n`) },
          signal,
        );
      } catch (error) {
        void removePod();
        write(`Error occurred: ${formatUnknownError(error) || "unknown error"}`);
        throw new Error("failed to create node pod", { cause: error });
      } finally {
        stopListening();
      }

      const connectArgs = [
        "exec",
        "-i",
        "-t",
        "-n",
        namespace,
        "-c",
        "shell",
        name,
        "--",
        ...strategy.connectCommand,
      ];

      return { connectArgs, removePod };
    };
  },
});
