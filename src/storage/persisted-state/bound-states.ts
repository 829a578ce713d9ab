/*
 * Connects local states with the persisted values that main holds. Binding a state creates a
 * binding, which asks main for a snapshot and sends it local changes, and adds it to a set shared
 * within the process. The receivers at the end go through that set for each message from main and
 * pass it to the bindings whose key it concerns. A binding stays in the set until its state is let
 * go of or its initialization fails.
 */
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2, make } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  type MessageChannel,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { askForChangeInjectable } from "./ask-main.ts";
import { type Binding, createBinding } from "./binding.ts";
import {
  changeStateChannel,
  changesOfStateChannel,
  removalOfStateChannel,
  removalOfStateWithPrefixChannel,
  replaceLostStateChannel,
  stateSnapshotChannel,
} from "./channels.ts";
import type { PersistableState, Predicate, RestoreState } from "./contracts.ts";
import type { Change } from "./snapshots.ts";
import { isPrefixOfStorageKey, isSameKey, type KeyParts } from "./storage-keys.ts";

type BoundState = {
  readonly storageKey: KeyParts;
  readonly state: PersistableState;
  readonly binding: Binding;
};

/** The local states of this process that follow persisted values. */
export const boundStatesInjectable = make("bound-states", () => new Set<BoundState>());

/** Binds a local state to a key, once for each pair of them. */
export const bindStateInjectable = getInjectable2({
  id: "bind-state",
  consumptions: [getRandomIdInjectionToken, requestFromChannelInjectionToken],
  instantiate: (di) => {
    const boundStates = di.inject(boundStatesInjectable)();
    const getRandomId = di.inject(getRandomIdInjectionToken)();
    const request = di.inject(requestFromChannelInjectionToken)();
    const askForChange = di.inject(askForChangeInjectable)();

    return (
      state: PersistableState,
      isExpected: Predicate,
      restore: RestoreState<PersistableState> | undefined,
      ...storageKey: KeyParts
    ): Binding => {
      const binding = createBinding({
        state,
        isExpected,
        restore,
        // Sent once the binding has put something in place of a lost value, so that main can be
        // told under the same key.
        reportRestored: () => askForChange(replaceLostStateChannel, { storageKey }),
        requestSnapshot: (localSnapshot) =>
          request(stateSnapshotChannel, { storageKey, localSnapshot }),
        // The id goes out with the change and also back to the binding, which knows its own change
        // by it when main tells all processes. Otherwise it would take that change for one by
        // others.
        requestChange: (change: Change) => {
          const id = getRandomId();
          askForChange(changeStateChannel, { storageKey, change, id });

          return id;
        },
      });
      const boundState = { storageKey, state, binding };

      // Added in the same synchronous step that asks for the snapshot, so that changes told while
      // the answer is on its way reach the binding.
      boundStates.add(boundState);
      // By then the binding has stopped observing its state, so it has no more use for messages.
      // Callers still see the failure through initialization.
      binding.initialization.catch(() => boundStates.delete(boundState));

      return binding;
    };
  },
});

/**
 * Ends every binding of a state, as one state may be bound to several keys. Afterwards, changes on
 * either side no longer reach the other. The persisted value itself stays as it is.
 */
export const letGoOfStateInjectable = make("let-go-of-state", (di) => {
  const boundStates = di.inject(boundStatesInjectable);

  return (state: PersistableState) => {
    for (const boundState of boundStates) {
      if (boundState.state === state) {
        boundStates.delete(boundState);
        boundState.binding.stop();
      }
    }
  };
});

// What main tells all processes, itself included.

const getReceiver = <Message>(
  channel: MessageChannel<Message>,
  isMeant: (storageKey: KeyParts, message: Message) => boolean,
  receive: (binding: Binding, message: Message) => void,
) =>
  getMessageChannelListenerInjectable({
    id: "bound-states",
    channel,
    getHandler: (di) => {
      const boundStates = di.inject(boundStatesInjectable);

      return (message) => {
        // Goes through the whole set without stopping at the first match, since several states may
        // follow the same key.
        for (const { storageKey, binding } of boundStates) {
          if (isMeant(storageKey, message)) {
            receive(binding, message);
          }
        }
      };
    },
  });

/**
 * Own changes come back this way too; the binding tells them apart by the id.
 */
export const receiveChangesOfStateInjectable = getReceiver(
  changesOfStateChannel,
  (key, { storageKey }) => isSameKey(key, storageKey),
  (binding, { id, change }) => binding.receiveChange(id, change),
);

/**
 * The binding falls back to its default, or asks for a new snapshot if a request is still open.
 */
export const receiveRemovalOfStateInjectable = getReceiver(
  removalOfStateChannel,
  (key, { storageKey }) => isSameKey(key, storageKey),
  (binding) => binding.receiveRemoval(),
);

/**
 * One message can concern bindings with different keys, and each handles it like the removal of
 * its own key.
 */
export const receiveRemovalOfStateWithPrefixInjectable = getReceiver(
  removalOfStateWithPrefixChannel,
  (key, { storageKeyPrefix }) => isPrefixOfStorageKey(key, storageKeyPrefix),
  (binding) => binding.receiveRemoval(),
);
