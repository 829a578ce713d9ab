import { isEqual } from "es-toolkit";
import { runInAction } from "mobx";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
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

/** The functions that hand over the changes of each store. */
export const flushesInjectable = make(
  "flushes-of-persistent-storages",
  () => new Set<() => void>(),
);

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
export const startSyncingInjectable = provide(startSyncingInjectionToken, (di) => {
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);
  const listen = di.inject(enlistMessageChannelListenerInjectionToken);
  const getRandomId = di.inject(getRandomIdInjectionToken);
  const flushes = di.inject(flushesInjectable);

  return (store) => {
    const { file, read, apply } = store;
    const { path } = file;
    /** What main has told last. At first, what this window has read by itself. */
    let told = read();
    /** What this window has sent since, until main answers. */
    let sent: { readonly id: string; readonly state: StoredState } | undefined;

    const tellMain = (state: StoredState) => {
      const id = getRandomId();
      sendMessage(legacyStoreSyncMainChannel, { path, state, base: sent?.state ?? told, id });
      sent = { id, state };
    };

    const { flush, stop } = keepHandingOver(store, () => {
      const state = read();

      if (!isEqual(state, sent?.state ?? told)) {
        tellMain(state);
      }
    });

    /** Keeps what this window has changed since a state that main knows. */
    const receive = (state: StoredState, known: StoredState) => {
      const own = read();
      // First, as a store may fail to take the state: what main tells next must not count as old.
      sent = undefined;
      apply(state);
      told = read();

      if (!isEqual(own, known)) {
        apply(applyChanges(told, known, own) as StoredState);
      }

      flush();
    };

    const stopListening = listen({
      channel: legacyStoreSyncRendererChannel,
      handler: (message) => {
        const { path: pathOfMessage, state, answeredIds } = message as SyncMessage;
        // What main tells before it answers is older than what this window has sent.
        const isOld = sent && answeredIds && !answeredIds.includes(sent.id);

        if (pathOfMessage === path && !isOld) {
          // When main has just loaded the store, it may have missed all that this window has sent.
          const known = answeredIds && sent ? sent.state : told;
          runInAction(() => receive(state, known));
        }
      },
    });

    // Main answers with what it holds. The user may have changed the file since, or damaged it.
    tellMain(told);
    flushes.add(flush);

    return () => {
      stopListening();
      stop();
      flushes.delete(flush);
    };
  };
});
