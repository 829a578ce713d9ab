import { dirname, resolve, sep } from "node:path";
import { isPlainObject, mapValues } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { clusterHttpsProxyPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import {
  ensureClusterKubeconfigChannel,
  ensureClusterKubeconfigInjectionToken,
} from "#kube/kubeconfigs/contracts.ts";
import { readProxyAddress } from "#settings/proxies/contracts.ts";
import { writeKubeconfigInjectable } from "./write-kubeconfig.ts";

const fieldsWithPaths = [
  "certificate-authority",
  "client-certificate",
  "client-key",
  "tokenFile",
] as const;

type Fields = Readonly<Record<string, unknown>>;

/** The copy lies elsewhere, where relative paths lead nowhere. */
const makePathsAbsolute = (fields: Fields, folder: string): Fields => {
  const { exec } = fields;

  return {
    ...mapValues(fields, (value, name) =>
      (fieldsWithPaths as readonly string[]).includes(String(name)) && isString(value) && value
        ? resolve(folder, value)
        : value,
    ),
    // The system finds a command without a folder by itself.
    ...(isPlainObject(exec) &&
      isString(exec.command) &&
      exec.command.includes(sep) && {
        exec: { ...exec, command: resolve(folder, exec.command) },
      }),
  };
};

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
        describe: ({ config: { cluster, context, user }, filePath, namespace }) => {
          const folder = dirname(filePath);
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
