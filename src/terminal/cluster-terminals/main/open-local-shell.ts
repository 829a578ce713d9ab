import { basename, dirname } from "node:path";
import type { WebSocket } from "ws";
import {
  directoryForBinariesInjectionToken,
  directoryForBundledBinariesInjectionToken,
} from "#core/application-paths/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { shellArgsInjectable } from "#settings/user-preferences/contracts.ts";
import { ensureShellKubectlInjectable } from "./ensure-kubectl.ts";
import { getShellArgs, getZshVariables } from "./shell-args.ts";
import { createShellSessionInjectable } from "./shell-session.ts";

/** Opens the user's own shell, in which kubectl and helm speak with the cluster. */
export const openLocalShellSessionInjectable = make("open-local-shell-session", (di) => {
  const createSession = di.inject(createShellSessionInjectable);

  return async ({
    clusterId,
    websocket,
    tabId,
  }: {
    readonly clusterId: string;
    readonly websocket: WebSocket;
    readonly tabId: string;
  }) => {
    const startFolder = di.inject(
      clusterTerminalStartingWorkingDirectoryPreferenceInjectionToken,
      clusterId,
    );
    const ensuredKubectl = await di.inject(ensureShellKubectlInjectable)(clusterId);
    const binariesFolder = await di.inject(directoryForBinariesInjectionToken);
    const kubectlFolder = dirname(ensuredKubectl.pathToKubectl);
    const programsFolder = di.inject(directoryForBundledBinariesInjectionToken);

    const session = createSession({
      shellType: "local",
      clusterId,
      websocket,
      dockTabId: tabId,
      ensuredKubectl,
      getCwd: () => startFolder.get(),
      getPathEntries: () => [kubectlFolder, binariesFolder, programsFolder],
    });
    const cached = await session.getCachedShellEnv();
    const { KUBECONFIG } = await session.getNonCachedShellEnv();
    const { PTYSHELL: shell } = cached;

    if (!shell) {
      throw new Error("PTYSHELL is not defined with the environment");
    }

    const args = getShellArgs({
      shell,
      kubeconfig: KUBECONFIG,
      directoryForInitScripts: ensuredKubectl.directoryForInitScripts,
      firstFolders: [kubectlFolder, binariesFolder, programsFolder],
      userArgs: di.inject(shellArgsInjectable).get(),
      isWindows: di.inject(isWindowsInjectionToken),
    });

    await session.openShellProcess(shell, args, {
      ...cached,
      KUBECONFIG,
      ...(basename(shell) === "zsh" &&
        getZshVariables(cached, ensuredKubectl.directoryForInitScripts)),
    });
  };
});
