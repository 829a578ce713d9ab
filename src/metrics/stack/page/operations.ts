import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { statefulSetApiInjectionToken } from "#kube/kinds/stateful-set/stateful-set.ts";
import {
  type StorageClass,
  storageClassApiInjectionToken,
} from "#kube/kinds/storage-class/storage-class.ts";
import { resourceStackInjectionToken } from "#kube/manifests/contracts.ts";
import { type StackValues, stackManifests } from "./manifests.ts";

/** The name of the namespace, and of the manifests as a whole. */
export const stackName = "ostrel-metrics";

/** Written to the cluster, to find out later whether there is a newer one. */
export const stackVersion = "v2.26.2-ostrel1";

/** Cluster roles that a newer version no longer has don't stay behind. */
const pruning = [
  "--prune",
  "--prune-allowlist=rbac.authorization.k8s.io/v1/ClusterRole",
  "--prune-allowlist=rbac.authorization.k8s.io/v1/ClusterRoleBinding",
];

const isDefault = ({ metadata: { annotations = {} } }: StorageClass) =>
  [
    "storageclass.kubernetes.io/is-default-class",
    "storageclass.beta.kubernetes.io/is-default-class",
  ].some((name) => annotations[name] === "true");

/** Whether Prometheus is to have a volume that lasts. */
export const getsVolumeInjectable = getInjectable({
  id: "metrics-stack-gets-volume",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const statefulSets = di.inject(statefulSetApiInjectionToken, clusterId);
    const storageClasses = di.inject(storageClassApiInjectionToken, clusterId);

    return async (): Promise<boolean> => {
      const installed = unwrapResultOr(
        await statefulSets.getV2({ desc: { name: "prometheus", namespace: stackName } }),
        undefined,
      );

      // Kubernetes refuses to change the volumes of one that exists.
      return installed
        ? (installed.spec.volumeClaimTemplates ?? []).length > 0
        : unwrapResultOr(await storageClasses.listV2(), []).some(isDefault);
    };
  },
});

/** Tells the user when an operation fails, and gives what it wrote otherwise. */
export const tellFailureInjectable = make("tell-metrics-stack-failure", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const notifications = di.injectMany(showErrorNotificationInjectionToken);

  return (clusterId: string, verb: string, outcome: Result<string, string>): string => {
    if (outcome.isOk) {
      return outcome.value;
    }

    const message = `Failed to ${verb} ostrel metrics: ${outcome.error}`;
    logError(message);

    for (const showError of notifications) {
      showError(message, { clusterId });
    }

    return "";
  };
});

type Operation = (values: StackValues) => Promise<string>;

export const installOstrelMetricsInjectable = getInjectable({
  id: "install-ostrel-metrics",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): Operation => {
    const stack = di.inject(resourceStackInjectionToken, { clusterId, name: stackName });
    const getsVolume = di.inject(getsVolumeInjectable, clusterId);
    const tellFailure = di.inject(tellFailureInjectable);

    return async (values) => {
      const completed = {
        ...values,
        persistence: { ...values.persistence, enabled: await getsVolume() },
        version: stackVersion,
      };

      return tellFailure(
        clusterId,
        "install",
        await stack.kubectlApplyResources(stackManifests, completed, pruning),
      );
    };
  },
});

export const uninstallOstrelMetricsInjectable = getInjectable({
  id: "uninstall-ostrel-metrics",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): Operation => {
    const stack = di.inject(resourceStackInjectionToken, { clusterId, name: stackName });
    const tellFailure = di.inject(tellFailureInjectable);

    return async (values) =>
      // A namespace that can't be removed would be waited for without an end.
      tellFailure(
        clusterId,
        "uninstall",
        await stack.kubectlDeleteResources(stackManifests, values, ["--timeout=2m"]),
      );
  },
});
