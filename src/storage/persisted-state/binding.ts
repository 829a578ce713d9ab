import { isEqual, pick } from "es-toolkit";
import { isObservableArray, observe, runInAction } from "mobx";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { SnapshotAnswer } from "./channels.ts";
import type { PersistableState, Predicate, RestoreState } from "./contracts.ts";
import {
  applyChange,
  type Change,
  checkSnapshot,
  getChangedItem,
  getSnapshot,
  type Snapshot,
  setStateToSnapshot,
} from "./snapshots.ts";

/** Keeps a local state equal to a persisted value. */
export type Binding = {
  /** Resolves to the local state once it holds the persisted value. */
  readonly initialization: Promise<PersistableState>;
  readonly isInitialized: () => boolean;
  /** To be told of every change of the value, in main's order. */
  readonly receiveChange: (id: string, change: Change) => void;
  readonly receiveRemoval: () => void;
  readonly stop: Disposer;
};

/**
 * The local state changes at once, and main is asked for the same. Until an own change comes back, main
 * may tell of changes by others that it made before. The own one takes the place of those of the same item,
 * so they are left out here. After that, what depends on the order of all changes is asked for anew.
 */
export const createBinding = (options: {
  readonly state: PersistableState;
  readonly requestSnapshot: (defaultSnapshot: Snapshot) => Promise<SnapshotAnswer>;
  /** Gives the id by which the change comes back. */
  readonly requestChange: (change: Change) => string;
  readonly isExpected: Predicate;
  readonly restore?: RestoreState<PersistableState> | undefined;
  /** Tells that the state holds something safe in place of a value that was lost. */
  readonly reportRestored: () => void;
}): Binding => {
  const { state, requestSnapshot, requestChange, isExpected, restore, reportRestored } = options;
  const defaultSnapshot = getSnapshot(state);
  const initialization = Promise.withResolvers<PersistableState>();
  /** What the own changes concern that have not come back yet. */
  const ownItemsById = new Map<string, unknown>();
  /** Whether changes by others are missing here, so that the whole value has to be asked for. */
  let isOutdated = true;
  let isInitialized = false;
  /** Not while changes are made here that main has told. */
  let isSending = false;
  /** The one whose answer counts. An own change since makes it too old. */
  let latestRequest: Promise<Snapshot> | undefined;

  const receive = (apply: () => void) =>
    runInAction(() => {
      isSending = false;

      try {
        apply();
      } finally {
        // Before the action ends, and with it reactions run: what they change is to be sent.
        isSending = true;
      }
    });

  const fill = (snapshot: Snapshot) =>
    receive(() => {
      if (!isEqual(getSnapshot(state), snapshot)) {
        setStateToSnapshot(state, snapshot);
      }
    });

  const catchUp = async () => {
    const request = requestSnapshot(defaultSnapshot);
    latestRequest = request;

    try {
      const snapshot = await request;

      // Whatever happened since has made, or will make, another request.
      if (request === latestRequest) {
        latestRequest = undefined;
        const expected = checkSnapshot(snapshot, isExpected);
        fill(expected ?? defaultSnapshot);
        isOutdated = false;

        if (snapshot.isLost || !expected) {
          await restore?.(state);
        }

        if (snapshot.isLost) {
          reportRestored();
        }

        isInitialized = true;
        initialization.resolve(state);
      }
    } catch (error) {
      // Later on there is nobody left to tell: only the end of the connection keeps main from answering.
      stop();
      initialization.reject(error);
    }
  };

  const stop = observe(state as never, (change: Change) => {
    if (isSending && !(change.type === "update" && isEqual(change.oldValue, change.newValue))) {
      latestRequest = undefined;
      ownItemsById.set(requestChange(toChangeDto(state, change)), getChangedItem(state, change));
    }
  });

  void catchUp();

  return {
    initialization: initialization.promise,
    isInitialized: () => isInitialized,
    stop,

    receiveChange: (id, change) => {
      const isOwn = ownItemsById.delete(id);

      if (!isOwn && !isOutdated) {
        const item = getChangedItem(state, change);

        if (!ownItemsById.values().some((ownItem) => ownItem === item)) {
          receive(() => applyChange(state, change));
        }

        isOutdated = ownItemsById.size > 0;
      }

      if (isOutdated && ownItemsById.size === 0) {
        void catchUp();
      }
    },

    receiveRemoval: () => {
      if (latestRequest) {
        void catchUp();
      } else {
        fill(defaultSnapshot);
        // Main makes the value anew with the next change, maybe from the default of another process.
        isOutdated = true;
      }
    },
  };
};

const toChangeDto = (state: PersistableState, change: Change): Change => ({
  ...pick(change, ["type", "index", "removed", "added", "name", "oldValue", "newValue"]),
  ...(isObservableArray(state) && change.index && { previous: state[change.index - 1] }),
});
