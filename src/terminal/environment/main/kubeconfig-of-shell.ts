/*
 * Gives a shell a kubeconfig of its own by copying the cluster's shared file under a random name.
 */
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { copyFileInjectable } from "#storage/file-system/contracts.ts";
import { writeKubeconfigOfShellInjectionToken } from "./contracts.ts";

export const writeKubeconfigOfShellInjectable = getInjectable({
  id: "write-kubeconfig-of-shell",
  injectionToken: writeKubeconfigOfShellInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The function is kept per cluster, but each call makes a new file: a shared file named
  // kubeconfig and the id x1 give kubeconfig-x1.
  instantiate: (di, clusterId: string) => async () => {
    const ensure = di.inject(ensureKubeconfigFileInjectionToken, clusterId);
    // Nothing else holds this controller, so the signal is never aborted.
    const shared = unwrapResult(await ensure({ signal: new AbortController().signal }));
    // In the same folder, which goes when the application closes.
    const own = `${shared}-${di.inject(getRandomIdInjectionToken)()}`;
    unwrapResult(await di.inject(copyFileInjectable)(shared, own));

    return own;
  },
});
