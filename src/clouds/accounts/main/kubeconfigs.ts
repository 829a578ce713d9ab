import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { dumpConfigYaml } from "#kube/kubeconfigs/format/contracts.ts";
import {
  cliEnvironmentInjectionToken,
  getCliPathInjectionToken,
} from "#shell/command-line/contracts.ts";
import {
  removeFileIfExistsInjectionToken,
  removePathInjectable,
  writeFileAtomicallyIfChangedInjectionToken,
} from "#storage/file-system/contracts.ts";
import { createExecUser } from "../contracts.ts";
import {
  getCloudKubeconfigPathInjectionToken,
  removeCloudKubeconfigsInjectionToken,
  writeCloudKubeconfigInjectionToken,
} from "./contracts.ts";

/** Names of clouds make poor names of files: "example.com:some-project". */
const toFileName = (name: string) => encodeURIComponent(name).replace(/^\.+$/, "_");

export const getFolderOfKubeconfigsInjectable = make(
  "get-folder-of-cloud-kubeconfigs",
  (di) =>
    async (folder: readonly string[]): Promise<string> =>
      di.inject(joinPathsInjectionToken)(
        await di.inject(directoryForUserDataInjectionToken),
        "cloud-kubeconfigs",
        ...folder.map(toFileName),
      ),
);

export const getCloudKubeconfigPathInjectable = provide(
  getCloudKubeconfigPathInjectionToken,
  (di) =>
    async (clusterId, folder = []) =>
      di.inject(joinPathsInjectionToken)(
        await di.inject(getFolderOfKubeconfigsInjectable)(folder),
        `${clusterId}.yaml`,
      ),
);

export const removeCloudKubeconfigsInjectable = provide(
  removeCloudKubeconfigsInjectionToken,
  (di) => async (folder) =>
    di.inject(removePathInjectable)(await di.inject(getFolderOfKubeconfigsInjectable)(folder)),
);

export const writeCloudKubeconfigInjectable = provide(
  writeCloudKubeconfigInjectionToken,
  (di) =>
    async ({
      id,
      folder,
      contextName,
      server,
      certificateAuthorityData,
      tokenCommand,
      isWanted = () => true,
    }) => {
      const user = createExecUser({
        command: await di.inject(getCliPathInjectionToken)(),
        args: tokenCommand,
        env: di.inject(cliEnvironmentInjectionToken).get(),
      });

      const text = dumpConfigYaml({
        apiVersion: "v1",
        kind: "Config",
        clusters: [
          {
            name: contextName,
            cluster: {
              server,
              "insecure-skip-tls-verify": false,
              ...(certificateAuthorityData && {
                "certificate-authority-data": certificateAuthorityData,
              }),
            },
          },
        ],
        contexts: [{ name: contextName, context: { cluster: contextName, user: contextName } }],
        "current-context": contextName,
        users: [{ name: contextName, user: { exec: { ...user.exec, interactiveMode: "Never" } } }],
      });

      if (!text.isOk) {
        return text;
      }

      const path = await di.inject(getCloudKubeconfigPathInjectionToken)(id, folder);

      if (!isWanted()) {
        return result.ok(path);
      }

      const written = await di.inject(writeFileAtomicallyIfChangedInjectionToken)(
        path,
        text.value,
        { mode: 0o600 },
      );

      if (!isWanted()) {
        await di.inject(removeFileIfExistsInjectionToken)(path);
      }

      return written.isOk ? result.ok(path) : written;
    },
);
