/*
 * Hands out a kubeconfig that leads to one cluster through the internal proxy. A call first looks
 * at the bypass preference, and then either passes the job to the direct kubeconfig or gathers the
 * address, certificate and user of the proxy for writeKubeconfig. What goes into the file is
 * described by a callback, which turns the loaded context into one cluster, one user and one
 * context. The listener at the end offers the same function over a message channel, looked up by
 * cluster id.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  ensureKubeconfigFileChannel,
  ensureKubeconfigFileInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import {
  apiKubePrefix,
  ostrelProxyCertificateInjectionToken,
  pathOfClusters,
  serverAddressForInternalApisInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
import { proxyUserInjectionToken } from "#kube/internal-proxy/main/contracts.ts";
import { ensureClusterKubeconfigInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { bypassOstrelKubeApiProxyInjectable } from "#settings/user-preferences/contracts.ts";
import { writeKubeconfigInjectable } from "./write-kubeconfig.ts";

/** By it, programs reach a cluster through our proxy, and see nothing of the user's credentials. */
export const ensureKubeconfigFileInjectable = getInjectable({
  id: "ensure-kubeconfig-file",
  injectionToken: ensureKubeconfigFileInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const writeKubeconfig = di.inject(writeKubeconfigInjectable);
    const isBypassed = di.inject(bypassOstrelKubeApiProxyInjectable);
    const ensureDirectKubeconfig = di.inject(ensureClusterKubeconfigInjectionToken, clusterId);

    return async (options) => {
      // Read at each call, not when the injectable is made, so that a changed preference counts
      // from the next call on.
      if (isBypassed.get()) {
        return ensureDirectKubeconfig();
      }

      // With the host name app.test and the cluster id abc, the tls-server-name below becomes
      // abc.app.test. Clients check the certificate against that name, although they connect to
      // the address.
      const { hostname } = new URL(di.inject(desktopInjectionToken).origin);
      const address = di.inject(serverAddressForInternalApisInjectionToken);
      const certificate = await di.inject(ostrelProxyCertificateInjectionToken);
      const user = di.inject(proxyUserInjectionToken)(clusterId);

      return writeKubeconfig(
        {
          clusterId,
          prefix: "kubeconfig-",
          // A namespace handed to the callback wins, and that of the context steps in only for
          // undefined. An empty one leaves the key out of the result.
          describe: ({ config: { context }, namespace = context.context.namespace }) => {
            // What follows the last "@" names the cluster: "admin@prod" gives "prod", and "prod"
            // stays as it is. Of "admin@" nothing remains, and || replaces that where ?? would
            // keep it.
            const clusterName = context.name.split("@").at(-1) || "proxy-cluster";

            return {
              clusters: [
                {
                  name: clusterName,
                  cluster: {
                    server: `${address}${pathOfClusters}${clusterId}${apiKubePrefix}`,
                    "tls-server-name": `${clusterId}.${hostname}`,
                    "insecure-skip-tls-verify": false,
                    "certificate-authority-data": Buffer.from(certificate).toString("base64"),
                  },
                },
              ],
              users: [{ name: "proxy-user", user }],
              contexts: [
                {
                  name: context.name,
                  context: {
                    user: "proxy-user",
                    cluster: clusterName,
                    ...(namespace ? { namespace } : {}),
                  },
                },
              ],
            };
          },
        },
        options,
      );
    };
  },
});

export const ensureKubeconfigFileListenerInjectable = getRequestChannelListenerInjectable({
  channel: ensureKubeconfigFileChannel,
  getHandler: (di) => {
    // The handler gets no signal to pass on, so this one stands in. Nothing keeps its controller,
    // so nothing can abort it, and all requests can share it.
    const neverAborted = new AbortController().signal;

    return ({ clusterId }) =>
      di.inject(ensureKubeconfigFileInjectionToken, clusterId)({ signal: neverAborted });
  },
});
