import { make } from "#core/container/injectable.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import type { RunningShell } from "#terminal/pseudo-terminals/main/running-shell/contracts.ts";
import { endShellChannel } from "../channels.ts";

/** The shells of all terminal tabs, by the id of the tab. */
export const runningShellsInjectable = make(
  "running-shells",
  () => new Map<string, RunningShell>(),
);

export const endShellListenerInjectable = getMessageChannelListenerInjectable({
  id: "kill",
  channel: endShellChannel,
  getHandler: (di) => {
    const shells = di.inject(runningShellsInjectable);

    return ({ tabId }) => shells.get(tabId)?.pty.kill();
  },
});
