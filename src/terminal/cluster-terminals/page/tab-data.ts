import { computed, observable, runInAction } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  createEmulatorInjectionToken,
  type Emulator,
  type EmulatorOptions,
} from "#terminal/emulator/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import {
  closeSpecificTabInjectionToken,
  dockTabLifecycle,
  dockTabOnCloseInjectionToken,
  getDockViewTabLifespanPersistedInjectionToken,
} from "#workspace/dock/contracts.ts";
import { endShellChannel } from "../channels.ts";
import { type ClusterTerminal, terminalDockTabType } from "../contracts.ts";
import { terminalScreensInjectable } from "./screens.ts";
import { createTerminalApiInjectable, type TerminalApi } from "./terminal-api.ts";

/** How often the shell learns what was drawn, in characters. */
const drawnAtOnce = 50_000;

/** How many lines that have left the screen are there again after the page was loaded anew. */
const storedScrollback = 1_000;

/** Lets a terminal and its shell speak with each other. */
const connect = async (
  api: TerminalApi,
  createEmulator: (options: EmulatorOptions) => Promise<Emulator>,
) => {
  const emulator = await createEmulator({
    onInput: (data) => {
      if (api.isReady.get()) {
        api.sendMessage({ type: TerminalChannels.STDIN, data });
      }
    },
    onResize: api.sendTerminalSize,
  });
  let hasBegun = false;
  let drawn = 0;

  api.on("ready", () => {
    api.sendTerminalSize(emulator.getSize());

    if (!hasBegun) {
      hasBegun = true;
      emulator.reset();
    }
  });

  api.on("data", (data) =>
    emulator.write(data, () => {
      drawn += data.length;

      if (drawn >= drawnAtOnce) {
        api.sendMessage({ type: TerminalChannels.DRAWN, data: drawn });
        drawn = 0;
      }
    }),
  );

  emulator.write("Connecting ...");
  void api.connect();

  return emulator;
};

/** What the terminal of a tab runs against, and the terminal itself once it is there. */
export const terminalTabDataInjectable = getInjectable({
  id: "terminal-tab-data",
  lifecycle: dockTabLifecycle,
  instantiate: (di, tab) => {
    const input = di.inject(getDockViewTabLifespanPersistedInjectionToken)(
      tab,
      "terminal",
      observable.box<ClusterTerminal | undefined>(undefined, { deep: false }),
    );
    const running = observable.box<
      { readonly api: TerminalApi; readonly emulator: Emulator } | undefined
    >(undefined, { deep: false });
    let isDestroyed = false;

    const start = async () => {
      const terminal = (await input.promise()).get();

      if (!terminal || isDestroyed) {
        return;
      }

      const api = di.inject(createTerminalApiInjectable)({ tabId: tab.tabId, terminal });
      api.on("close", async () => {
        const close = await di.inject(closeSpecificTabInjectionToken, tab);
        await close();
      });
      const emulator = await connect(api, di.inject(createEmulatorInjectionToken));
      runInAction(() => running.set({ api, emulator }));
      di.inject(runningEmulatorsInjectable).set(tab.tabId, emulator);

      if (isDestroyed) {
        destroy();
      }
    };

    const destroy = () => {
      const { api, emulator } = running.get() ?? {};
      isDestroyed = true;
      di.inject(runningEmulatorsInjectable).delete(tab.tabId);
      runInAction(() => running.set(undefined));
      api?.destroy();
      emulator?.dispose();
    };

    di.inject(withOrphanPromiseForInjectionToken)("start-terminal")(start)();

    return {
      terminal: computed(() => input.reactive.current()?.get()),
      running: computed(() => running.get()),
      destroy,
    };
  },
});

export const endTerminalWithTabInjectable = getInjectable({
  id: "end-terminal-with-tab",
  injectionToken: dockTabOnCloseInjectionToken.for(terminalDockTabType),
  instantiate: (di) => (tab) => {
    di.inject(terminalTabDataInjectable, tab).destroy();
    di.purge(terminalTabDataInjectable, tab.dockId, tab.tabId);
    di.inject(sendMessageToChannelInjectionToken)(endShellChannel, {
      clusterId: tab.dockId,
      tabId: tab.tabId,
    });
  },
});

export const runningEmulatorsInjectable = getInjectable({
  id: "running-emulators",
  instantiate: () => new Map<string, Emulator>(),
});

export const storeScreensBeforeUnloadInjectable = getInjectable({
  id: "store-terminal-screens-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => {
    for (const [tabId, emulator] of di.inject(runningEmulatorsInjectable)) {
      di.inject(terminalScreensInjectable).store(tabId, emulator.getScreen(storedScrollback));
    }
  },
});
