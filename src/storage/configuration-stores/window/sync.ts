import { isEqual } from "es-toolkit";
import { runInAction } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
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

/** What hands over the changes of each store. */
export const flushesInjectable = getInjectable({
  id: "flushes-of-persistent-storages",
  instantiate: () => new Set<() => void>(),
});

export const handOverBeforeUnloadInjectable = getInjectable({
  id: "hand-over-persistent-storages-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => {
    for (const flush of di.inject(flushesInjectable)) {
      flush();
    }
  },
});

/** A window tells main what it has changed, and takes over what main tells. */
export const startSyncingInjectable = getInjectable({
  id: "start-syncing-of-persistent-storage",
  injectionToken: startSyncingInjectionToken,
  instantiate: (di) => {
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);
    const listen = di.inject(enlistMessageChannelListenerInjectionToken);
    const getRandomId = di.inject(getRandomIdInjectionToken);
    const flushes = di.inject(flushesInjectable);

    return (store) => {
      const { file, read, apply } = store;
      const { path } = file;
      /** What main knows: the state that this window has sent or received last. */
      let base = read();
      /** The last state that main has told, or that the file held. */
      let told = base;
      let unansweredId: string | undefined;

      const tellMain = (state: StoredState) => {
        unansweredId = getRandomId();
        sendMessage(legacyStoreSyncMainChannel, { path, state, base, id: unansweredId });
        base = state;
      };

      const { flush, stop } = keepHandingOver(store, () => {
        const state = read();

        if (!isEqual(state, base)) {
          tellMain(state);
        }
      });

      const receive = (state: StoredState) => {
        const own = read();
        apply(state);
        const received = read();

        // Changes that main doesn't know yet.
        if (!isEqual(own, base)) {
          apply(applyChanges(received, base, own) as StoredState);
        }

        base = received;
        told = received;
        flush();
      };

      const stopListening = listen({
        channel: legacyStoreSyncRendererChannel,
        handler: (message) => {
          const { path: pathOfMessage, state, answeredIds } = message as SyncMessage;
          // What main tells before it answers is older than what this window has told.
          const isOld = unansweredId && answeredIds && !answeredIds.includes(unansweredId);

          if (pathOfMessage === path && !isOld) {
            // Main has just loaded the store, and may have missed all that this window has sent.
            base = answeredIds ? base : told;
            unansweredId = undefined;
            runInAction(() => receive(state));
          }
        },
      });

      // Main answers with what it holds. The user may have changed the file since, or damaged it.
      tellMain(base);
      flushes.add(flush);

      return () => {
        stopListening();
        stop();
        flushes.delete(flush);
      };
    };
  },
});
