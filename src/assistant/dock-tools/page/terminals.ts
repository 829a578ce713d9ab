import { make } from "#core/container/injectable.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  type ClusterTerminal,
  getTerminalOfTabInjectionToken,
  keepKeyboardFromTerminalTabInjectionToken,
  sendCommandToTerminalTabInjectionToken,
  showLocalTerminalTabInjectionToken,
  showPodTerminalTabInjectionToken,
  terminalDockTabType,
} from "#terminal/cluster-terminals/contracts.ts";
import {
  clusterScopedDockIdInjectionToken,
  selectTabByIdInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  hasControlCharacter,
  type OpenTerminalRequest,
  type SendTerminalCommandRequest,
} from "../contracts.ts";

export const openTerminalInjectable = make(
  "open-terminal-for-ai-tool",
  (di) =>
    async ({ clusterId, podName, namespace, containerName }: OpenTerminalRequest) => {
      const keepKeyboardFrom = di.inject(keepKeyboardFromTerminalTabInjectionToken);

      if (podName === undefined) {
        const tab = await di.inject(showLocalTerminalTabInjectionToken, clusterId)();
        keepKeyboardFrom(tab);

        return tab;
      }

      await di.inject(connectClusterInjectionToken, clusterId);
      const showPodTerminal = di.inject(showPodTerminalTabInjectionToken, clusterId);
      const tab = await showPodTerminal({ podName, namespace, containerName, kubectlCmd: "exec" });
      keepKeyboardFrom(tab);

      return tab;
    },
);

/** Local terminals that were opened for something of their own, as for an AI tool, are no place for commands. */
const isFor = (request: OpenTerminalRequest, terminal: ClusterTerminal | undefined) => {
  if (request.podName === undefined) {
    return terminal?.kind === "local" && terminal.labelledAs === "terminal";
  }

  return (
    terminal?.kind === "pod" &&
    terminal.kubectlCmd === "exec" &&
    terminal.podName === request.podName &&
    terminal.namespace === request.namespace &&
    terminal.containerName === request.containerName
  );
};

export const findTerminalInjectable = make(
  "find-terminal-for-ai-tool",
  (di) => async (request: OpenTerminalRequest) => {
    const dockId = await di.inject(clusterScopedDockIdInjectionToken, request.clusterId);
    const tabs = await di.inject(tabsInjectionToken, dockId);

    for (const { id: tabId, type } of tabs.get().toReversed()) {
      const tab = { dockId, tabId };

      if (
        type === terminalDockTabType &&
        isFor(request, await di.inject(getTerminalOfTabInjectionToken)(tab))
      ) {
        return tab;
      }
    }

    return undefined;
  },
);

/** Leaves the Enter key to the user. */
export const typeCommandInjectable = make(
  "type-command-for-ai-tool",
  (di) => async (request: SendTerminalCommandRequest) => {
    if (hasControlCharacter(request.command)) {
      throw new Error("An AI tool wanted to type more than one line into a terminal.");
    }

    const present = await di.inject(findTerminalInjectable)(request);

    if (present) {
      di.inject(keepKeyboardFromTerminalTabInjectionToken)(present);
      (await di.inject(selectTabByIdInjectionToken, present.dockId))(present.tabId);
    }

    const tab = present ?? (await di.inject(openTerminalInjectable)(request));
    await di.inject(sendCommandToTerminalTabInjectionToken)(tab, request.command, { enter: false });
  },
);
