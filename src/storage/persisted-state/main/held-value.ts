import type { PersistableState } from "../contracts.ts";
import { applyChange, type Change, createState, getSnapshot } from "../snapshots.ts";
import type { KeyParts } from "../storage-keys.ts";
import { fitChange } from "./fit-change.ts";
import type { StoredValue } from "./stored-values.ts";

/** A persisted value as main holds it. Thousands of changes may come at once, so none of them copies it. */
export type HeldValue = {
  readonly storageKey: KeyParts;
  readonly read: () => StoredValue;
  /** Gives the change as it was made in the end. */
  readonly change: (change: Change) => Change;
};

export const holdValue = (stored: StoredValue): HeldValue => {
  const { storageKey } = stored;
  let state: PersistableState | undefined;

  return {
    storageKey,

    read: () => (state ? { storageKey, ...getSnapshot(state) } : stored),

    change: (change) => {
      state ??= createState(stored);
      const fitted = fitChange(state, change);
      applyChange(state, fitted);

      return fitted;
    },
  };
};
