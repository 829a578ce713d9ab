import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { dumpConfigYaml } from "#kube/kubeconfigs/format/contracts.ts";
import {
  cliEnvironmentInjectionToken,
  getCliPathInjectionToken,
} from "#shell/command-line/contracts.ts";
import { writeFileAtomicallyIfChangedInjectionToken } from "#storage/file-system/contracts.ts";
import { createExecUser } from "../contracts.ts";
import {
  getCloudKubeconfigPathInjectionToken,
  writeCloudKubeconfigInjectionToken,
} from "./contracts.ts";

export const getCloudKubeconfigPathInjectable = provide(
  getCloudKubeconfigPathInjectionToken,
  (di) => async (clusterId) =>
    di.inject(joinPathsInjectionToken)(
      await di.inject(directoryForUserDataInjectionToken),
      "cloud-kubeconfigs",
      `${clusterId}.yaml`,
    ),
);

export const writeCloudKubeconfigInjectable = provide(
  writeCloudKubeconfigInjectionToken,
  (di) =>
    async ({ id, contextName, server, certificateAuthorityData, tokenCommand }) => {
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

      const path = await di.inject(getCloudKubeconfigPathInjectionToken)(id);
      const written = await di.inject(writeFileAtomicallyIfChangedInjectionToken)(
        path,
        text.value,
        { mode: 0o600 },
      );

      return written.isOk ? result.ok(path) : written;
    },
);
