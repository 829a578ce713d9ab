/*
 * Connects one store of main with its file and the windows. A window's change is merged into the
 * store and handed over at once, while main's own changes come through `keepHandingOver`; both
 * ways end in the same write and message.
 */
import { isEqual } from "es-toolkit";
import { provide } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { applyChanges } from "../apply-changes.ts";
import {
  legacyStoreSyncMainChannel,
  legacyStoreSyncRendererChannel,
  type StoredState,
  type SyncMessage,
} from "../contracts.ts";
import { keepHandingOver } from "../hand-over.ts";
import { startSyncingInjectionToken } from "../sides.ts";

/** Main writes every change to the file, and then tells the windows. */
export const startSyncingInjectable = provide(startSyncingInjectionToken, (di) => {
  const logInfo = di.inject(logInfoInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);
  const listen = di.inject(enlistMessageChannelListenerInjectionToken);

  return (store) => {
    const { file, read, apply } = store;
    let written: StoredState | undefined;
    let told: StoredState | undefined;
    let answeredIds: readonly string[] | undefined;

    const write = (state: StoredState) => {
      logInfo(`[BASE-STORE]: saving ${file.path}...`);

      // Set key by key, so keys in the file that the store doesn't know are kept.
      for (const [key, value] of Object.entries(state)) {
        file.set(key, value);
      }
    };

    const handingOver = keepHandingOver(store, () => {
      const state = read();

      try {
        if (!isEqual(state, written)) {
          write(state);
          // Reached only after a write that didn't throw, so a repeated try writes again. `told`
          // is set regardless, so it sends nothing twice.
          written = state;
        }
      } finally {
        // Also when the disk is full: a new window has only read what the file still holds.
        if (!isEqual(state, told)) {
          told = state;
          sendMessage(legacyStoreSyncRendererChannel, { path: file.path, state, answeredIds });
          answeredIds = [];
        }
      }
    });

    const receive = ({ path, state, base, id }: SyncMessage) => {
      if (path !== file.path) {
        return;
      }

      // With a base, only what the window changed since then is applied, which keeps changes made
      // here meanwhile.
      apply((base ? applyChanges(read(), base, state) : state) as StoredState);
      // The window that has sent this holds another state than the one told last.
      told = undefined;
      // Collected until the next message, which tells the windows what it already takes into
      // account.
      answeredIds = id ? [...(answeredIds ?? []), id] : answeredIds;
      handingOver.flush();
    };

    const stopListening = listen({
      channel: legacyStoreSyncMainChannel,
      handler: (message) => receive(message as SyncMessage),
    });

    return () => {
      // Listening ends first, so nothing can arrive after the last hand-over that `stop` makes.
      stopListening();
      handingOver.stop();
    };
  };
});
