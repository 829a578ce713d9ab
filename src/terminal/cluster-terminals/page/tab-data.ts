/*
 * Holds the state behind each terminal tab: the stored target and, built from it, the connection
 * and the emulator. Creating a tab's data starts the terminal in the background; views and senders
 * watch `running`, which is set once both parts exist. Closing the tab disposes of what was built,
 * and a separate message asks for the shell itself to end.
 */
import { computed, observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { addElementEventListener } from "#core/utilities/page/event-listeners.ts";
import {
  createEmulatorInjectionToken,
  type Emulator,
  terminalScreensInjectionToken,
} from "#terminal/emulator/contracts.ts";
import {
  closeSpecificTabInjectionToken,
  type DockTabProps,
  dockTabOnCloseInjectionToken,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDockViewTabLifespanPersistedInjectionToken,
} from "#workspace/dock/contracts.ts";
import { endShellChannel } from "../channels.ts";
import { type ClusterTerminal, terminalDockTabType } from "../contracts.ts";
import { createTerminalApiInjectable, type TerminalApi } from "./terminal-api.ts";

/** The target of a tab's terminal. */
export const persistedTerminal = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "persisted-terminal",
  tabType: terminalDockTabType,
  instantiate: (di, tab) =>
    di.inject(getDockViewTabLifespanPersistedInjectionToken)(
      tab,
      "terminal",
      observable.box<ClusterTerminal | undefined>(undefined, { deep: false }),
    ),
});

/** The ids of the tabs that the user has opened, and which have no terminal yet. */
export const newTerminalTabsInjectable = make("new-terminal-tabs", () => new Set<string>());

/** The terminal of a tab, once it is there. Its shell begins with it, or goes on. */
export const terminalTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "terminal-tab-data",
  tabType: terminalDockTabType,
  instantiate: (di, tab) => {
    const input = di.inject(persistedTerminal.data, tab);
    const running = observable.box<
      { readonly api: TerminalApi; readonly emulator: Emulator } | undefined
    >(undefined, { deep: false });
    const destroy = disposer();
    let isDestroyed = false;
    let mayTakeKeyboard = true;

    const start = async () => {
      const terminal = (await input.promise()).get();

      if (!terminal || isDestroyed) {
        return;
      }

      // `delete` tells whether the id was marked and takes the mark away, so a terminal built
      // later for the same tab does not count as new.
      const api = di.inject(createTerminalApiInjectable)({
        tabId: tab.tabId,
        terminal,
        isNew: di.inject(newTerminalTabsInjectable).delete(tab.tabId),
      });
      // Registered before the emulator loads, so that closing the tab meanwhile ends the
      // connection too.
      destroy.push(api.destroy);
      const emulator = await di.inject(createEmulatorInjectionToken)({
        transport: api,
        hasCommandsWaiting: api.hasCommandsWaiting,
      });
      destroy.push(di.inject(terminalScreensInjectionToken).keep(tab.tabId, emulator), emulator);

      // If the tab went while the emulator loaded, `destroy` has already run without the emulator
      // and the keeping of its screen. It runs again for these.
      if (isDestroyed) {
        destroy();
        return;
      }

      // Comes when the socket closes cleanly with code 1000; after other closings the tab stays.
      api.on("close", async () => {
        const close = await di.inject(closeSpecificTabInjectionToken, tab);
        await close();
      });
      destroy.push(
        addElementEventListener(emulator.element, "focusin", () => {
          // Focus inside the terminal lifts an earlier `keepKeyboard`.
          mayTakeKeyboard = true;
        }),
      );
      emulator.write("Connecting ...");
      // Not awaited, so the tab can show the emulator with "Connecting ..." while the token and
      // the socket are still on their way.
      void api.connect();
      runInAction(() => running.set({ api, emulator }));
    };

    di.inject(withOrphanPromiseForInjectionToken)("start-terminal")(start)();

    return {
      terminal: computed(() => input.reactive.current()?.get()),
      running: computed(() => running.get()),
      mayTakeKeyboard: () => mayTakeKeyboard,
      // The flag also holds for a terminal that is still starting, since the view asks for it
      // before it takes the focus.
      keepKeyboard: () => {
        mayTakeKeyboard = false;
        running.get()?.emulator.blur();
      },
      destroy: () => {
        isDestroyed = true;
        destroy();
      },
    };
  },
  onClose: ({ destroy }) => destroy(),
});

/** What a local terminal was opened with for its label. Nothing for others, and until it is known. */
export const useLocalTerminalLabelledMetadata = (tab: DockTabProps): unknown => {
  const terminal = useInject(terminalTabData.data, tab).terminal.get();

  return terminal?.kind === "local" ? terminal.labelledMetadata : undefined;
};

/**
 * Disposing of the tab's data closes only the socket, so the end of the shell is requested here.
 * The id of the dock is passed as that of the cluster.
 */
export const endShellWithTabInjectable = getInjectable({
  id: "end-shell-with-tab",
  injectionToken: dockTabOnCloseInjectionToken.for(terminalDockTabType),
  instantiate:
    (di) =>
    ({ dockId, tabId }) =>
      di.inject(sendMessageToChannelInjectionToken)(endShellChannel, { clusterId: dockId, tabId }),
});
