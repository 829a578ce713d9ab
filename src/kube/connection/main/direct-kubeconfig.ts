/*
 * Builds a kubeconfig of one cluster, one user and one context out of the user's own entries,
 * changed only where they would not hold in another file or where a preference adds to them. The
 * function is kept per cluster id, and the request listener calls that same function, so both ways
 * in give the same result. Writing is left to writeKubeconfig, which calls back for the content.
 */
import { dirname } from "node:path";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { clusterHttpsProxyPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import {
  ensureClusterKubeconfigChannel,
  ensureClusterKubeconfigInjectionToken,
} from "#kube/kubeconfigs/contracts.ts";
import { readProxyAddress } from "#settings/proxies/contracts.ts";
import { makePathsAbsolute } from "./paths-in-kubeconfig.ts";
import { writeKubeconfigInjectable } from "./write-kubeconfig.ts";

/** By it, programs reach a cluster as the user does without us. It holds the user's credentials. */
export const createClusterKubeconfigInjectable = getInjectable({
  id: "create-cluster-kubeconfig",
  injectionToken: ensureClusterKubeconfigInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const writeKubeconfig = di.inject(writeKubeconfigInjectable);
    const proxy = di.inject(clusterHttpsProxyPreferenceInjectionToken, clusterId);

    return () =>
      writeKubeconfig({
        clusterId,
        prefix: "kubeconfig-direct-",
        // Relative paths in a kubeconfig count from the folder of the file that holds them:
        // "ca.crt" named in /etc/k/config means /etc/k/ca.crt. Left relative, they would lead
        // nowhere from a file written elsewhere.
        describe: ({ config: { cluster, context, user }, filePath, namespace }) => {
          const folder = dirname(filePath);
          // Read at each call, so a changed preference holds from the next writing on. Without an
          // address no key is added, and a "proxy-url" in the user's own entry stays.
          const proxyUrl = readProxyAddress(proxy.get());

          return {
            clusters: [
              {
                ...cluster,
                cluster: {
                  ...makePathsAbsolute(cluster.cluster, folder),
                  ...(proxyUrl && { "proxy-url": proxyUrl }),
                },
              },
            ],
            users: [{ ...user, user: makePathsAbsolute(user.user, folder) }],
            contexts: [
              { ...context, context: { ...context.context, ...(namespace && { namespace }) } },
            ],
          };
        },
      });
  },
});

export const ensureClusterKubeconfigRequestListenerInjectable = getRequestChannelListenerInjectable(
  {
    channel: ensureClusterKubeconfigChannel,
    getHandler: (di) => (clusterId) =>
      di.inject(ensureClusterKubeconfigInjectionToken, clusterId)(),
  },
);
