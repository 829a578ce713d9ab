import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { Change, Snapshot } from "./snapshots.ts";
import type { KeyParts } from "./storage-keys.ts";

// Every process asks main for what is to change. Main does it and tells all processes, so that they hear
// of everything in the same order.

export type ChangeOfState = {
  readonly storageKey: KeyParts;
  readonly change: Change;
  /** By which its maker knows it when it comes back. */
  readonly id: string;
};
export type RemovalOfState = { readonly storageKey: KeyParts };
export type RemovalOfStateWithPrefix = { readonly storageKeyPrefix: KeyParts };

export type SnapshotRequest = { readonly storageKey: KeyParts; readonly localSnapshot: Snapshot };

/** Tells, too, when a value was stored and can't be read, so that this is the default. */
export type SnapshotAnswer = Snapshot & { readonly isLost?: boolean };

export const changesOfStateChannel = getMessageChannel<ChangeOfState>("changes-of-state");
export const removalOfStateChannel = getMessageChannel<RemovalOfState>("removal-of-state");
export const removalOfStateWithPrefixChannel = getMessageChannel<RemovalOfStateWithPrefix>(
  "removal-of-state-with-prefix",
);

export const changeStateChannel = getRequestChannel<ChangeOfState>("change-state");
export const removeStateChannel = getRequestChannel<RemovalOfState>("remove-state");
export const removeStateWithPrefixChannel = getRequestChannel<RemovalOfStateWithPrefix>(
  "remove-state-with-prefix",
);

/** Answers the persisted value of a key. Where there is none, it is from now on that of the local state. */
export const stateSnapshotChannel = getRequestChannel<SnapshotRequest, SnapshotAnswer>(
  "state-snapshot-channel",
);

/** Tells main that something safe has taken the place of a value that was lost. */
export const replaceLostStateChannel = getRequestChannel<{ readonly storageKey: KeyParts }>(
  "replace-lost-state",
);

export const untilPersistedChannel = getRequestChannel("until-persisted");
