/*
 * Runs kubectl for a cluster by its id: it picks the version that fits, makes sure that a
 * kubeconfig file exists and hands the request on to the kubectl of that version. The path of the
 * binary is found through the same choice of version, so both agree on which kubectl a cluster
 * gets.
 */
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { bundledKubectlVersionInjectable } from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { clusterVersionInjectionToken } from "#kube/clusters/contracts.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  execKubectlInjectionToken,
  getClusterKubectlBinaryPathInjectionToken,
  getKubectlBinaryPathInjectionToken,
  type KubectlRequest,
} from "./contracts.ts";

/** A cluster that was never connected has no version yet. */
export const kubectlVersionOfClusterInjectable = make(
  "kubectl-version-of-cluster",
  (di) => (clusterId: string) =>
    di.inject(clusterVersionInjectionToken, clusterId).get() ??
    di.inject(bundledKubectlVersionInjectable),
);

export const getClusterKubectlBinaryPathInjectable = getInjectable({
  id: "get-cluster-kubectl-binary-path",
  injectionToken: getClusterKubectlBinaryPathInjectionToken,
  instantiate: (di) => {
    const getVersion = di.inject(kubectlVersionOfClusterInjectable);

    // The version is asked for at each call, not when this function is made. A cluster that gets
    // its version on connecting changes over without a new instance.
    return (clusterId: string) =>
      di.inject(getKubectlBinaryPathInjectionToken, getVersion(clusterId))();
  },
});

export const execKubectlForClusterInjectable = getInjectable({
  id: "exec-kubectl-for-cluster",
  injectionToken: execKubectlForClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const ensureKubeconfigFile = di.inject(ensureKubeconfigFileInjectionToken, clusterId);
    const getVersion = di.inject(kubectlVersionOfClusterInjectable);

    return async ({ args = [], ...request }: KubectlRequest) => {
      // A request without a signal gets one that nobody aborts.
      const signal = request.options?.signal ?? new AbortController().signal;
      // A failure throws here, before any kubectl is started.
      const kubeconfig = unwrapResult(await ensureKubeconfigFile({ signal }));

      // Arguments ["get", "pods"] become ["--kubeconfig", path, "get", "pods"]; the rest of the
      // request passes unchanged.
      return di.inject(
        execKubectlInjectionToken,
        getVersion(clusterId),
      )({ ...request, args: ["--kubeconfig", kubeconfig, ...args] });
    };
  },
});
