/*
 * Works out for one cluster whether the metrics stack is installed, whether its version is behind
 * stackVersion, and which of its three workloads are there. Once access to the cluster is granted,
 * the namespace named stackName and the workloads in it are read at the same time and joined into
 * one StackStatus. The namespace stands for the installation as a whole and carries its version in
 * an annotation.
 */
import { lt } from "semver";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { daemonSetApiInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deploymentApiInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { namespaceApiInjectionToken } from "#kube/kinds/namespace/namespace.ts";
import { statefulSetApiInjectionToken } from "#kube/kinds/stateful-set/stateful-set.ts";
import { stackName, stackVersion } from "./operations.ts";

export type StackStatus = {
  readonly installed: boolean;
  readonly canUpgrade: boolean;
  readonly usingPrometheus: boolean;
  readonly usingKubeStateMetrics: boolean;
  readonly usingNodeExporter: boolean;
};

const isNotFound = (error: unknown) => error instanceof JsonApiErrorParsed && error.code === 404;

/** The parts of the stack that are in a cluster. Nothing while that is not known. */
export const ostrelMetricsStatusInjectable = getInjectable({
  id: "ostrel-metrics-status",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const connectionStatus = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const logWarning = di.inject(logWarningInjectionToken);
    const namespaces = di.inject(namespaceApiInjectionToken, clusterId);
    const statefulSets = di.inject(statefulSetApiInjectionToken, clusterId);
    const deployments = di.inject(deploymentApiInjectionToken, clusterId);
    const daemonSets = di.inject(daemonSetApiInjectionToken, clusterId);

    const readNamespace = async () => {
      const answer = await namespaces.getV2({ desc: { name: stackName } });

      // A 404 is the ordinary answer of a cluster without the stack, so only other failures are
      // logged. After either one the namespace counts as absent, and canUpgrade is false.
      if (!answer.isOk && !isNotFound(answer.error)) {
        logWarning("failed to resolve install state", answer.error);
      }

      const namespace = answer.isOk ? answer.value : undefined;
      // Without the annotation, or with an empty one, the stack counts as version 0.0.0. With a
      // stackVersion of 1.2.0 that makes canUpgrade true.
      const version = namespace?.metadata.annotations?.extensionVersion || "0.0.0";

      return {
        installed: namespace !== undefined,
        canUpgrade: namespace !== undefined && lt(version, stackVersion, { loose: true }),
      };
    };

    const getObject = (name: string) => ({ desc: { name, namespace: stackName } });

    return asyncComputed({
      getValueFromObservedPromise: async (): Promise<StackStatus | undefined> => {
        // Undefined means that the state is not known, which differs from a status in which
        // nothing is installed.
        if (connectionStatus.get() !== "access-granted") {
          return undefined;
        }

        // Of the workloads only isOk is used below, so one whose read fails counts as not in use,
        // whatever the error.
        const [namespace, prometheus, kubeStateMetrics, nodeExporter] = await Promise.all([
          readNamespace(),
          statefulSets.getV2(getObject("prometheus")),
          deployments.getV2(getObject("kube-state-metrics")),
          daemonSets.getV2(getObject("node-exporter")),
        ]);

        return {
          ...namespace,
          usingPrometheus: prometheus.isOk,
          usingKubeStateMetrics: kubeStateMetrics.isOk,
          usingNodeExporter: nodeExporter.isOk,
        };
      },
      betweenUpdates: "show-latest-value",
    });
  },
});
