/*
 * Keeps the forwards that main runs in one map, keyed by cluster and target. Opening a target
 * returns the promise of its entry, or else makes one that gets the kubeconfig, builds a
 * PortForward and starts it. An entry leaves the map when it is stopped, fails to start or loses
 * what it leads to; in the last case windows are told why. The same happens to all forwards of a
 * cluster that another one replaces.
 */
import { when } from "mobx";
import { make } from "#core/container/injectable.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  bundledKubectlVersionInjectable,
  environmentVariablesInjectionToken,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import {
  clusterIsReplacedChannel,
  ensureKubeconfigFileInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { getPodInjectionToken } from "#kube/kinds/pod/pod.ts";
import { getKubectlBinaryPathInjectionToken } from "#kube/kubectl/contracts.ts";
import {
  getPortFromStreamInjectionToken,
  spawnInjectionToken,
  waitUntilPortIsUsedInjectionToken,
} from "#storage/child-processes/contracts.ts";
import { portForwardEndedChannel, type StartedPortForward } from "../contracts.ts";
import { PortForward, type PortForwardOfCluster } from "./port-forward.ts";
import { getSpawnWithApplication } from "./spawn-with-application.ts";

/** A pod is named after its replica set, and that after its deployment and a hash of the pod's template. */
export const findDeploymentOfPodInjectable = make(
  "find-deployment-of-forwarded-pod",
  (di) =>
    async ({ clusterId, kind, name, namespace }: PortForwardOfCluster) => {
      if (kind !== "pod") {
        return undefined;
      }

      const pod = await di.inject(getPodInjectionToken, clusterId)({ desc: { name, namespace } });

      // A failed lookup only means that no successor is known. The forward works without one, and
      // asks again after its next successful start.
      if (!pod.isOk) {
        return undefined;
      }

      // With the hash "5b7c9" the ending is "-5b7c9", and the replica set "web-5b7c9" gives "web".
      // A replica set whose name lacks the ending gives undefined.
      const ending = `-${pod.value.metadata.labels?.["pod-template-hash"]}`;
      const replicaSet = pod.value.getOwnerRefs().find((owner) => owner.kind === "ReplicaSet");

      return replicaSet?.name.endsWith(ending)
        ? replicaSet.name.slice(0, -ending.length)
        : undefined;
    },
);

export const createPortForwardInjectable = make("create-port-forward", (di) => {
  const environment = di.inject(environmentVariablesInjectionToken);
  const spawn = getSpawnWithApplication(
    di.inject(spawnInjectionToken),
    di.inject(isWindowsInjectionToken),
  );
  const getKubectlPath = di.inject(
    getKubectlBinaryPathInjectionToken,
    di.inject(bundledKubectlVersionInjectable),
  );
  const dependencies = {
    logger: di.inject(loggerInjectionToken),
    // The path and the environment are read at each start, so a restart uses their current values.
    spawnKubectl: async (args: readonly string[]) =>
      spawn(await getKubectlPath(), args, { env: environment.get() }),
    getPortFromStream: di.inject(getPortFromStreamInjectionToken),
    waitUntilPortIsUsed: di.inject(waitUntilPortIsUsedInjectionToken),
    delay: di.inject(delayInjectionToken),
    findDeployment: di.inject(findDeploymentOfPodInjectable),
    setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
  };

  return (
    pathToKubeConfig: string,
    target: PortForwardOfCluster,
    onGone: (reason: string) => void,
  ) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, target.clusterId);
    const isWanted = () => status.get() !== "disconnected";
    // Ports can also be forwarded of a cluster that no view has connected.
    const dependsOnViews = isWanted();
    // Resolves at once if the cluster was already disconnected when the forward was created, as no
    // view may ever connect it. Otherwise it waits until the status is no longer "disconnected".
    const untilClusterIsWanted = async () => dependsOnViews && when(isWanted);

    const isPodGone = async ({ name, namespace }: PortForwardOfCluster) => {
      // Leaves a disconnected cluster alone: the pod counts as present, and the next look comes
      // later.
      if (dependsOnViews && !isWanted()) {
        return false;
      }

      const pod = await di.inject(
        getPodInjectionToken,
        target.clusterId,
      )({ desc: { name, namespace } });

      // Only a 404 proves that the pod is gone. Other errors, such as a lost connection, must not
      // end a forward that may still work.
      return !pod.isOk && getErrorStatus(pod.error) === 404;
    };

    return new PortForward(
      { ...dependencies, untilClusterIsWanted, isPodGone, onGone },
      pathToKubeConfig,
      target,
    );
  };
});

type Entry = {
  readonly clusterId: string;
  /**
   * Shared by all who open the target. It rejects when the start fails or is stopped on the way.
   */
  readonly started: Promise<StartedPortForward>;
  readonly stop: () => void;
  /** Stops it, and tells the user why. */
  readonly end: (reason: string) => void;
};

/** All forwards that run, or are about to. Each target has one, whoever asks for it. */
export const portForwardsInjectable = make("running-port-forwards", (di) => {
  const entries = new Map<string, Entry>();
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  const getKey = ({
    clusterId,
    kind,
    namespace,
    name,
    port,
  }: Omit<PortForwardOfCluster, "forwardPort">) =>
    JSON.stringify([clusterId, kind, namespace, name, port]);

  const start = (target: PortForwardOfCluster): Entry => {
    const key = getKey(target);
    const stopping = new AbortController();

    const connect = async () => {
      const ensureKubeconfig = di.inject(ensureKubeconfigFileInjectionToken, target.clusterId);
      const { signal } = stopping;
      // The kubeconfig is awaited before entry.end is read. This function is called while entry is
      // still being built, so reading it any earlier would throw.
      const forward = di.inject(createPortForwardInjectable)(
        unwrapResult(await ensureKubeconfig({ signal })),
        target,
        entry.end,
      );
      // A stop may have come during the wait for the kubeconfig. A listener added after the abort
      // would not be called, and kubectl would run with nobody to end it.
      signal.throwIfAborted();
      signal.addEventListener("abort", () => forward.stop());
      const started = await forward.start();

      if (!started.isOk) {
        throw new Error(started.error);
      }

      // Stopped while starting: callers get a rejection instead of a port that is about to close.
      signal.throwIfAborted();

      // Read after the start, which replaces a requested 0 by the real port.
      return { port: forward.forwardPort, deployment: forward.deployment };
    };

    const entry: Entry = {
      clusterId: target.clusterId,
      end: (reason) => {
        // Takes the entry out first, so that whoever opens the target again on hearing the message
        // gets a new forward.
        entry.stop();
        const { clusterId, kind, namespace, name, port } = target;
        sendMessage(portForwardEndedChannel, { clusterId, kind, namespace, name, port, reason });
      },
      stop: () => {
        stopping.abort();

        // A stopped start rejects later and calls this again. By then the target may have been
        // opened anew, and that newer entry must stay.
        if (entries.get(key) === entry) {
          entries.delete(key);
        }
      },
      started: connect().catch((error) => {
        // Without this, the failed entry would stay and each later open would get the same
        // rejection.
        entry.stop();
        throw error;
      }),
    };
    // Happens before start returns, so a second open of the same target finds this entry even
    // while the kubeconfig is being fetched.
    entries.set(key, entry);

    return entry;
  };

  return {
    /** A port that is forwarded already keeps its own on this computer. */
    open: (target: PortForwardOfCluster) => (entries.get(getKey(target)) ?? start(target)).started,
    stop: (target: Omit<PortForwardOfCluster, "forwardPort">) =>
      entries.get(getKey(target))?.stop(),
    endAllOf: (clusterId: string, reason: string) => {
      for (const entry of [...entries.values()].filter((its) => its.clusterId === clusterId)) {
        entry.end(reason);
      }
    },
    // Unlike endAllOf, this sends no message to the windows.
    stopAll: () => {
      for (const entry of [...entries.values()]) {
        entry.stop();
      }
    },
  };
});

/** Else they would lead to what has the same name in the other cluster, once that is connected. */
export const endPortForwardsOfReplacedClusterInjectable = getMessageChannelListenerInjectable({
  id: "end-port-forwards",
  channel: clusterIsReplacedChannel,
  getHandler: (di) => (clusterId) =>
    di
      .inject(portForwardsInjectable)
      .endAllOf(clusterId, "Another cluster has taken the place of its own."),
});
