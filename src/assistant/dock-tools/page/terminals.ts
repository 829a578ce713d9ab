/*
 * Opens terminals for AI tools and types commands into them without pressing Enter. A command
 * first tries the open terminals that fit the request, from the newest to the oldest, and goes to
 * a new one only if none of them takes it. A request for a command is also a valid request for a
 * terminal, so the same object serves for finding and for opening.
 */
import { make } from "#core/container/injectable.ts";
import {
  type ClusterTerminal,
  getTerminalOfTabInjectionToken,
  keepKeyboardFromTerminalTabInjectionToken,
  sendCommandToTerminalTabInjectionToken,
  showLocalTerminalTabInjectionToken,
  showPodTerminalTabInjectionToken,
  terminalDockTabType,
  typeAtPromptOfTerminalTabInjectionToken,
} from "#terminal/cluster-terminals/contracts.ts";
import {
  clusterScopedDockIdInjectionToken,
  selectTabByIdInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import {
  hasInvisibleCharacter,
  type OpenTerminalRequest,
  type SendTerminalCommandRequest,
} from "../contracts.ts";
import { connectForToolInjectable } from "./connect.ts";

/**
 * Returns the tab it opened, so that typeCommandInjectable can send its command there.
 */
export const openTerminalInjectable = make(
  "open-terminal-for-ai-tool",
  (di) =>
    async ({ clusterId, podName, namespace, containerName }: OpenTerminalRequest) => {
      const keepKeyboardFrom = di.inject(keepKeyboardFromTerminalTabInjectionToken);

      // The absence of a pod name alone decides for a local terminal. That branch does not go
      // through connectForToolInjectable, whereas one in a pod connects the cluster first.
      if (podName === undefined) {
        const tab = await di.inject(showLocalTerminalTabInjectionToken, clusterId)();
        keepKeyboardFrom(tab);

        return tab;
      }

      await di.inject(connectForToolInjectable)(clusterId);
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

  // Every part has to be equal, including those left out: a request without a container does not
  // match a terminal opened for container "app", even in the same pod.
  return (
    terminal?.kind === "pod" &&
    terminal.kubectlCmd === "exec" &&
    terminal.podName === request.podName &&
    terminal.namespace === request.namespace &&
    terminal.containerName === request.containerName
  );
};

/** The open terminals for a request, the newest first. */
export const findTerminalsInjectable = make(
  "find-terminals-for-ai-tool",
  (di) => async (request: OpenTerminalRequest) => {
    const dockId = await di.inject(clusterScopedDockIdInjectionToken, request.clusterId);
    const tabs = await di.inject(tabsInjectionToken, dockId);
    // Promise.all keeps the order of the tabs however long each lookup takes, and the reversal
    // below relies on that. If the first and third of three tabs fit, the lists [first], [] and
    // [third] become third, first.
    const terminals = await Promise.all(
      tabs
        .get()
        .filter(({ type }) => type === terminalDockTabType)
        .map(async ({ id: tabId }) => {
          const tab = { dockId, tabId };
          const terminal = await di.inject(getTerminalOfTabInjectionToken)(tab);

          return isFor(request, terminal) ? [tab] : [];
        }),
    );

    return terminals.flat().toReversed();
  },
);

/** Leaves the Enter key to the user, and his programs and half-written lines as they are. */
export const typeCommandInjectable = make(
  "type-command-for-ai-tool",
  (di) => async (request: SendTerminalCommandRequest) => {
    const { command } = request;

    // Checked before any terminal is searched or opened. A line break within the command would act
    // like Enter and run what stands before it.
    if (hasInvisibleCharacter(command)) {
      throw new Error("An AI tool wanted to type more than one visible line into a terminal.");
    }

    for (const tab of await di.inject(findTerminalsInjectable)(request)) {
      // A falsy answer means that this terminal did not take the command, so the next older one is
      // tried. The first that takes it ends the search, which keeps the command from being typed
      // twice.
      if (await di.inject(typeAtPromptOfTerminalTabInjectionToken)(tab, command)) {
        di.inject(keepKeyboardFromTerminalTabInjectionToken)(tab);
        (await di.inject(selectTabByIdInjectionToken, tab.dockId))(tab.tabId);

        return;
      }
    }

    const tab = await di.inject(openTerminalInjectable)(request);
    // The command is left at the prompt, for the user to run or delete.
    await di.inject(sendCommandToTerminalTabInjectionToken)(tab, command, { enter: false });
  },
);
