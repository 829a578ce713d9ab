/*
 * Opens terminal tabs in the dock of a cluster and lets other code act on them. The functions for
 * local, pod and node terminals differ in title and target and share one path: store the target
 * under a fresh tab id, mark the id as new, push the tab. The remaining functions find a terminal
 * by its tab, and those that send text wait until it runs. They share the tab's data with the code
 * that starts the terminal.
 */
import { runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import {
  clusterScopedDockIdInjectionToken,
  pushTabInjectionToken,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { computeUniqueTitle } from "#workspace/main-view/contracts.ts";
import { typeAtPromptChannel } from "../channels.ts";
import {
  type ClusterTerminal,
  execCommandInLocalTerminalTabInjectionToken,
  getTerminalOfTabInjectionToken,
  keepKeyboardFromTerminalTabInjectionToken,
  sendCommandToTerminalTabInjectionToken,
  showLocalTerminalTabInjectionToken,
  showNodeTerminalTabInjectionToken,
  showPodTerminalTabInjectionToken,
  terminalDockTabType,
  typeAtPromptOfTerminalTabInjectionToken,
} from "../contracts.ts";
import { newTerminalTabsInjectable, persistedTerminal, terminalTabData } from "./tab-data.ts";

const lifecycle = getKeyedSingletonLifecycle<string>();

const openTab = async (di: Di, title: string, terminal: ClusterTerminal) => {
  const dockId = await di.inject(clusterScopedDockIdInjectionToken, terminal.clusterId);
  const tabs = await di.inject(tabsInjectionToken, dockId);
  const tab = { dockId, tabId: di.inject(getRandomIdInjectionToken)() };
  const input = await di.inject(persistedTerminal.data, tab).promise();
  // Must come before the push: the tab's data reads the target once when it starts, and starts no
  // terminal if it finds none.
  runInAction(() => input.set(terminal));
  // The mark makes the first connection ask for a new shell. It lives in memory only, so a tab
  // that comes back after a reload has none and goes on with its old shell.
  di.inject(newTerminalTabsInjectable).add(tab.tabId);

  (await di.inject(pushTabInjectionToken, dockId))({
    id: tab.tabId,
    type: terminalDockTabType,
    title: computeUniqueTitle(
      title,
      tabs.get().map((each) => each.title),
    ),
  });

  return tab;
};

export const showLocalTerminalTabInjectable = getInjectable({
  id: "show-local-terminal-tab",
  injectionToken: showLocalTerminalTabInjectionToken,
  lifecycle,
  instantiate:
    (di, clusterId) =>
    ({ title = "Terminal", labelledAs = "terminal", labelledMetadata = {} } = {}) =>
      openTab(di, title, { kind: "local", clusterId, labelledAs, labelledMetadata }),
});

export const showPodTerminalTabInjectable = getInjectable({
  id: "show-pod-terminal-tab",
  injectionToken: showPodTerminalTabInjectionToken,
  lifecycle,
  // With the pod "web", "attach" gives the title "Attached: web" and "exec" gives "Pod: web",
  // before the title is made unique.
  instantiate: (di, clusterId) => (target) =>
    openTab(di, `${target.kubectlCmd === "attach" ? "Attached" : "Pod"}: ${target.podName}`, {
      kind: "pod",
      clusterId,
      ...target,
    }),
});

export const showNodeTerminalTabInjectable = getInjectable({
  id: "show-node-terminal-tab",
  injectionToken: showNodeTerminalTabInjectionToken,
  lifecycle,
  instantiate: (di, clusterId) => (target) =>
    openTab(di, `Node: ${target.nodeName}`, { kind: "node", clusterId, ...target }),
});

export const keepKeyboardFromTerminalTabInjectable = provide(
  keepKeyboardFromTerminalTabInjectionToken,
  (di) => (tab) => di.inject(terminalTabData.data, tab).keepKeyboard(),
);

export const sendCommandToTerminalTabInjectable = provide(
  sendCommandToTerminalTabInjectionToken,
  (di) =>
    async (tab, text, { enter = true } = {}) => {
      // Waits without a time limit for the terminal to exist, but not for its shell: the
      // connection queues messages until the shell answers. "ls" goes out as "ls\r", which runs
      // it, or as plain "ls" when `enter` is false, which leaves it at the prompt.
      const { running } = di.inject(terminalTabData.data, tab);
      const { api } = await waitUntilDefined(() => running.get());

      api.sendMessage({ type: TerminalChannels.STDIN, data: enter ? `${text}\r` : text });
    },
);

/** How long a shell may take to begin, in milliseconds. */
const startingTime = 10_000;

export const typeAtPromptOfTerminalTabInjectable = provide(
  typeAtPromptOfTerminalTabInjectionToken,
  (di) => async (tab, text) => {
    const { running, terminal } = di.inject(terminalTabData.data, tab);
    // `|| undefined` keeps the wait going while the shell is not ready, because false would count
    // as a defined value. After ten seconds the result is not ok, and the function gives false.
    const isReady = await waitUntilDefined(() => running.get()?.api.isReady.get() || undefined, {
      signal: AbortSignal.timeout(startingTime),
    });
    const { clusterId, kind } = terminal.get() ?? {};

    return (
      isReady.isOk &&
      clusterId !== undefined &&
      di.inject(requestFromChannelInjectionToken)(typeAtPromptChannel, {
        clusterId,
        tabId: tab.tabId,
        text,
        isLocal: kind === "local",
      })
    );
  },
);

export const execCommandInLocalTerminalTabInjectable = getInjectable({
  id: "exec-command-in-local-terminal-tab",
  injectionToken: execCommandInLocalTerminalTabInjectionToken,
  lifecycle,
  // Gives the tab as soon as the command is handed over, without waiting for its outcome.
  instantiate: (di, clusterId) => async (command, options) => {
    const tab = await di.inject(showLocalTerminalTabInjectionToken, clusterId)(options);
    await di.inject(sendCommandToTerminalTabInjectionToken)(tab, command);

    return tab;
  },
});

export const getTerminalOfTabInjectable = provide(
  getTerminalOfTabInjectionToken,
  (di) => async (tab) => (await di.inject(persistedTerminal.data, tab).promise()).get(),
);
