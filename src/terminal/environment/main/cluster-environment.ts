/*
 * Puts together the environment for programs that reach a cluster. It looks up the kubectl folder,
 * the binaries folder and a new kubeconfig side by side, then asks for the base environment with
 * those folders first in PATH. Windows get the same answer through the channel handler, which
 * passes their requests to the function that main uses.
 */
import { dirname } from "node:path";
import { directoryForBinariesInjectionToken } from "#core/application-paths/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getClusterKubectlBinaryPathInjectionToken } from "#kube/kubectl/contracts.ts";
import { clusterShellEnvChannel, computeClusterShellEnvInjectionToken } from "../contracts.ts";
import {
  getClusterShellBaseEnvInjectionToken,
  writeKubeconfigOfShellInjectionToken,
} from "./contracts.ts";

/** The environment of shells for a cluster. What can't be had is left out. */
export const computeClusterShellEnvInjectable = provide(
  computeClusterShellEnvInjectionToken,
  (di) => {
    const logger = di.inject(prefixedLoggerInjectable, "CLUSTER-SHELL-ENV");
    const getKubectlPath = di.inject(getClusterKubectlBinaryPathInjectionToken);

    // A failure is logged and not passed on. Otherwise Promise.all below would reject, and the
    // shell would get no environment at all.
    const findKubectlFolder = async (clusterId: string) => {
      try {
        return dirname(await getKubectlPath(clusterId));
      } catch (error) {
        logger.warn(
          `failed to resolve cluster kubectl for "${clusterId}"; relying on the login PATH`,
          error,
        );

        return "";
      }
    };

    const findKubeconfig = async (clusterId: string) => {
      try {
        return { KUBECONFIG: await di.inject(writeKubeconfigOfShellInjectionToken, clusterId)() };
      } catch (error) {
        logger.warn(`failed to ensure kubeconfig for cluster "${clusterId}"`, error);

        return {};
      }
    };

    return async (clusterId: string) => {
      const [kubectlFolder, binariesFolder, kubeconfig] = await Promise.all([
        findKubectlFolder(clusterId),
        di.inject(directoryForBinariesInjectionToken),
        findKubeconfig(clusterId),
      ]);
      const getBase = di.inject(getClusterShellBaseEnvInjectionToken, clusterId);

      // The kubeconfig is spread last so that it wins. When it could not be made, the result has
      // no KUBECONFIG, as the base environment has already removed that of the login shell.
      return { ...(await getBase([kubectlFolder, binariesFolder])), ...kubeconfig };
    };
  },
);

export const clusterShellEnvChannelHandlerInjectable = getRequestChannelListenerInjectable({
  channel: clusterShellEnvChannel,
  getHandler: (di) => di.inject(computeClusterShellEnvInjectionToken),
});
