/*
 * Writes the kubeconfigs that lead Kubernetes clients to the share proxy, and renews them when the
 * application loads. To write one, the proxy is started first, then the text is made from its port
 * and certificate and saved under the id of the cluster. To renew them, each file is read back
 * into the cluster and user it was made of, and made again with the new place. So the text must
 * keep all that reading back needs: the name, the user and the arguments of the command.
 */
import { createExecUser } from "#clouds/accounts/contracts.ts";
import { ostrelIdPreferredUsernameInjectionToken } from "#core/account/contracts.ts";
import {
  onLoadOfApplicationInjectionToken,
  ostrelBuildEnvironmentInjectionToken,
} from "#core/application/contracts.ts";
import {
  directoryForExecutablesInjectionToken,
  directoryForUserDataInjectionToken,
} from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { readKubeconfig } from "#kube/kubeconfigs/format/contracts.ts";
import {
  cliEnvironmentInjectionToken,
  getCliPathInjectionToken,
} from "#shell/command-line/contracts.ts";
import {
  readDirectoryNamesInjectable,
  readFileAtomicallyInjectionToken,
  writeFileAtomicallyIfChangedInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  directoryForSharedKubeconfigsInjectionToken,
  type SharedCluster,
  shareProxyPlaceInjectionToken,
  writeSharedKubeconfigInjectionToken,
} from "./contracts.ts";
import { startShareProxyInjectable } from "./share-proxy.ts";

/**
 * Its length also tells where the space and the id begin when a file is read back. With the space
 * "team" and the id "c1" the arguments are cohesa, get-exec-credential, team, c1, and without the
 * first two, team and c1 remain. Files that exist depend on this order.
 */
const commandArguments = ["cohesa", "get-exec-credential"];

/** Describes a shared cluster to Kubernetes clients: by the share proxy, with a token that they get from us. */
export const getSharedClusterKubeconfigInjectable = make(
  "get-shared-cluster-kubeconfig",
  (di) =>
    async (
      { id, name, space }: SharedCluster,
      username = di.inject(ostrelIdPreferredUsernameInjectionToken).get(),
    ): Promise<Result<string, unknown>> => {
      // Is there only while the proxy runs, so callers start it first.
      const place = di.inject(shareProxyPlaceInjectionToken).get();

      if (!username) {
        return result.error("Failed to get username");
      }

      if (!place) {
        return result.error("Failed to get port for cluster connect");
      }

      const user = createExecUser({
        command: await di.inject(getCliPathInjectionToken)(),
        args: [...commandArguments, space.name, id],
        env: {
          OSTREL_APP: await di.inject(directoryForExecutablesInjectionToken),
          OSTREL_ENV: di.inject(ostrelBuildEnvironmentInjectionToken),
          ...di.inject(cliEnvironmentInjectionToken).get(),
        },
      });

      // The certificate goes in as base64, as this field of a kubeconfig requires. With it the
      // client can verify the proxy, whose certificate no public authority has signed.
      return yaml.stringify({
        kind: "Config",
        "current-context": name,
        preferences: {},
        clusters: [
          {
            name,
            cluster: {
              server: `https://127.0.0.1:${place.port}`,
              "certificate-authority-data": Buffer.from(place.authority).toString("base64"),
            },
          },
        ],
        contexts: [{ name, context: { cluster: name, user: username, namespace: "default" } }],
        users: [{ name: username, user }],
      });
    },
);

export const directoryForSharedKubeconfigsInjectable = provide(
  directoryForSharedKubeconfigsInjectionToken,
  async (di) =>
    di.inject(joinPathsInjectionToken)(
      await di.inject(directoryForUserDataInjectionToken),
      "spaces-kubeconfigs",
    ),
);

export const writeInjectable = make(
  "write-to-directory-for-shared-kubeconfigs",
  (di) => async (fileName: string, text: string) => {
    const path = di.inject(joinPathsInjectionToken)(
      await di.inject(directoryForSharedKubeconfigsInjectionToken),
      fileName,
    );
    // Only the owner may read and write the file. On success the path is given back, which is what
    // callers need to open it.
    const written = await di.inject(writeFileAtomicallyIfChangedInjectionToken)(path, text, {
      mode: 0o600,
    });

    return written.isOk ? result.ok(path) : written;
  },
);

export const writeSharedKubeconfigInjectable = provide(
  writeSharedKubeconfigInjectionToken,
  (di) => async (cluster) => {
    // Has to come before the text is made, which fails without a port.
    await di.inject(startShareProxyInjectable)();
    const text = await di.inject(getSharedClusterKubeconfigInjectable)(cluster);

    // The name comes from the id, so writing the same cluster again replaces its file.
    return text.isOk ? di.inject(writeInjectable)(`${cluster.id}.yaml`, text.value) : text;
  },
);

/** What a kubeconfig of ours was made of. */
const readSharedCluster = (text: string) => {
  const read = readKubeconfig(text);
  // Files of ours have exactly one user, so the first is enough.
  const [user] = read.isOk ? read.value.config.users : [];
  const exec = user?.user.exec as { readonly args?: readonly unknown[] } | undefined;
  const [space, id] = exec?.args?.slice(commandArguments.length) ?? [];
  const name = read.isOk && read.value.config["current-context"];

  // A file that lacks any of the four isn't taken for one of ours.
  return user && name && space && id
    ? {
        cluster: { id: String(id), name: String(name), space: { name: String(space) } },
        username: user.name,
      }
    : undefined;
};

/**
 * Has the kubeconfigs of shared clusters lead to the proxy, which serves elsewhere after each start. So this comes
 * before anything can connect a cluster.
 */
export const rewriteSharedKubeconfigsInjectable = getInjectable({
  id: "rewrite-shared-kubeconfigs",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const directory = await di.inject(directoryForSharedKubeconfigsInjectionToken);
      // A directory that can't be read counts as empty.
      const fileNames = unwrapResultOr(
        await di.inject(readDirectoryNamesInjectable)(directory),
        [],
      );

      // Without files the proxy isn't started here. Writing the first kubeconfig starts it.
      if (fileNames.length === 0) {
        return;
      }

      try {
        await di.inject(startShareProxyInjectable)();
      } catch (error) {
        // The files stay as they were, and the application goes on loading.
        di.inject(logWarningInjectionToken)("[SPACES]: The share proxy could not start", error);

        return;
      }

      await Promise.all(
        fileNames.map(async (fileName) => {
          const path = di.inject(joinPathsInjectionToken)(directory, fileName);
          const text = await di.inject(readFileAtomicallyInjectionToken)(path);
          const known = text.isOk ? readSharedCluster(text.value) : undefined;
          // Passes the user from the file, so that renewing works even while no username is known.
          const renewed =
            known &&
            (await di.inject(getSharedClusterKubeconfigInjectable)(known.cluster, known.username));

          // Files that couldn't be read, recognized or made again keep their text.
          if (renewed?.isOk) {
            await di.inject(writeInjectable)(fileName, renewed.value);
          }
        }),
      );
    },
  }),
});
