/*
 * Holds main's copy of all persisted values, and is where their changes get one order. Stored
 * values are read first: plain ones are held at once, sealed ones only when they are decrypted,
 * and requests for a sealed value wait for that. A snapshot request registers the default of a
 * key, which a later change needs to start from. A change is applied to the held value, handed to
 * the writer, and then sent to all processes in the form in which it was applied. Values,
 * defaults, losses and pending decryption share one name per key: the path of its file.
 */
import { runInAction } from "mobx";
import { getPredictableIdInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import {
  type ChangeOfState,
  changesOfStateChannel,
  type RemovalOfState,
  type RemovalOfStateWithPrefix,
  removalOfStateChannel,
  removalOfStateWithPrefixChannel,
  type SnapshotAnswer,
  type SnapshotRequest,
} from "../channels.ts";
import { describeKey, isPrefixOfStorageKey, type KeyParts } from "../storage-keys.ts";
import { type HeldValue, holdValue } from "./held-value.ts";
import { sealedValuesInjectable } from "./sealed-values.ts";
import {
  folderOfStoredValuesInjectable,
  isSealed,
  readStoredValuesInjectable,
  type StoredValue,
} from "./stored-values.ts";
import { createValueWriterInjectable } from "./write-values.ts";

/**
 * Holds the persisted values. Every change in any process is made here first, one after the other, then
 * told to all processes and written.
 */
export const globalStateInjectable = make("global-state", async (di) => {
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);
  const joinPaths = di.inject(joinPathsInjectionToken);
  const getPredictableId = di.inject(getPredictableIdInjectionToken);
  const folder = await di.inject(folderOfStoredValuesInjectable);
  const problems = di.inject(fileProblemsInjectionToken);
  const values = new Map<string, HeldValue>();
  // What was last given as the default of each key. It outlives the removal of a value.
  const defaults = new Map<string, StoredValue>();

  const { isSecret, unseal, hasKeyring } = di.inject(sealedValuesInjectable);
  const { values: storedValues, lost } = await di.inject(readStoredValuesInjectable)();
  /** Whoever asks for these waits for the keyring. Nobody else does. */
  const unsealing = new Map<string, Promise<void>>();

  // Comes before the writer is made, since that is given the paths of the plain values. Sealed
  // ones are not among them and are taken over one by one.
  for (const [path, stored] of storedValues) {
    if (!isSealed(stored)) {
      values.set(path, holdValue(stored));
    }
  }

  const { write, untilWritten, takeOver, giveUp, setAside } = di.inject(
    createValueWriterInjectable,
  )(values.keys());

  const takeUnsealed = async (path: string, stored: StoredValue) => {
    const unsealed = await unseal(stored);
    unsealing.delete(path);

    // What can't be decrypted is neither held nor taken over, so whoever asks for it gets the
    // default.
    if (unsealed) {
      takeOver(path);
      values.set(path, holdValue(unsealed));
    }
  };

  /** For what was written before there was a keyring. */
  const sealPlain = async (path: string) => {
    // The value is looked up after the wait for the keyring, so one that was removed meanwhile is
    // not written again.
    const value = (await hasKeyring()) && values.get(path);

    if (value) {
      write(path, () => value.read());
    }
  };

  // A second loop, because both branches need the writer, which in turn needs the plain values of
  // the first.
  for (const [path, stored] of storedValues) {
    if (isSealed(stored)) {
      unsealing.set(path, takeUnsealed(path, stored));
    } else if (isSecret(stored.storageKey)) {
      void sealPlain(path);
    }
  }

  // A name of its own for every key, however long that is.
  const toPath = (storageKey: KeyParts) =>
    joinPaths(folder, `${getPredictableId(...storageKey)}.json`);

  const remove = (path: string) => {
    // The default is kept, so the next change of this key starts from it and does not throw.
    values.delete(path);
    write(path, undefined);
  };

  // Grows with each loss, and the problem is set under the same folder each time, so the message
  // names all keys lost so far.
  const lostKeys: string[] = [];

  const tellLoss = (storageKey: KeyParts) => {
    lostKeys.push(`"${storageKey.join(" ")}"`);
    runInAction(() =>
      problems.set(
        folder,
        `Some of what Ostrel keeps was damaged, and begins anew: ${lostKeys.join(", ")}. The damaged files now lie in ${folder}, with a "~" in their names.`,
      ),
    );
  };

  /** All that concerns a value waits until it is decrypted, and so keeps its order. */
  const onceUnsealed =
    <Request extends { readonly storageKey: KeyParts }, Answer>(
      handle: (request: Request) => Answer,
    ) =>
    (request: Request): MaybePromise<Answer> =>
      unsealing.get(toPath(request.storageKey))?.then(() => handle(request)) ?? handle(request);

  return {
    untilWritten,

    /** A default is the value, too, but is not written: nobody has chosen it. */
    getSnapshot: onceUnsealed(({ storageKey, localSnapshot }: SnapshotRequest): SnapshotAnswer => {
      const path = toPath(storageKey);
      const defaultValue = { storageKey, ...localSnapshot };
      // Only the first request for a key may find the stored form wrong. A later one with another
      // type does not throw away a value that is already in use.
      const isFirst = !defaults.has(path);
      const stored = values.get(path);
      // Set only after `isFirst` was read, which would otherwise be false for the first request,
      // too.
      defaults.set(path, defaultValue);

      // Another version may have kept it in another form.
      if (isFirst && stored && stored.read().type !== localSnapshot.type) {
        // Say a box was stored and the first request has a set: the box is dropped here, so the
        // default set is held below, and the answer has `isLost` until the loss is replaced.
        values.delete(path);
        lost.add(path);
        giveUp(path);
      }

      // Holds the default without writing it. A second process that asks with another default
      // therefore gets the first one's.
      const { type, value } = getOrInsertWith(values, path, () => holdValue(defaultValue)).read();

      return { type, value, ...(lost.has(path) && { isLost: true }) };
    }),

    replaceLost: async ({ storageKey }: { readonly storageKey: KeyParts }): Promise<void> => {
      const path = toPath(storageKey);

      // True for the first request only, so the file is set aside once and the loss told once,
      // even if several processes replace it.
      if (lost.delete(path)) {
        // Awaited before the loss is told, because the message says that the files already lie
        // under their new names.
        await setAside(path);
        tellLoss(storageKey);
      }
    },

    change: onceUnsealed(({ storageKey, change, id }: ChangeOfState): void => {
      const path = toPath(storageKey);
      const defaultValue = defaults.get(path);
      // After a removal there is no held value, so one is made from the default, as the processes
      // have returned to that.
      const value = values.get(path) ?? (defaultValue && holdValue(defaultValue));

      if (!value) {
        throw new Error(
          `Nobody has asked for the value of ${describeKey(storageKey)} to change it`,
        );
      }

      const fitted = value.change(change);
      // Needed for a value just made from the default, which is not in the map yet.
      values.set(path, value);
      write(path, () => value.read());
      // Sends the change as it was fitted and not as it was asked for: an index may have moved
      // since. The id goes along, so that its maker knows it again.
      sendMessage(changesOfStateChannel, { storageKey, change: fitted, id });
    }),

    remove: onceUnsealed(({ storageKey }: RemovalOfState): void => {
      remove(toPath(storageKey));
      sendMessage(removalOfStateChannel, { storageKey });
    }),

    removeWithPrefix: async ({ storageKeyPrefix }: RemovalOfStateWithPrefix): Promise<void> => {
      // Sealed values are not in the map until they are decrypted, and the loop below would miss
      // them. With none pending, nothing is awaited, and the removal keeps its place among the
      // other requests.
      if (unsealing.size > 0) {
        await Promise.all(unsealing.values());
      }

      // Deleting from a map while going through it is fine: entries not yet reached are still
      // visited. Held defaults match the prefix as well.
      for (const [path, { storageKey }] of values) {
        if (isPrefixOfStorageKey(storageKey, storageKeyPrefix)) {
          remove(path);
        }
      }

      // One message for the whole prefix, sent even if main held nothing under it.
      sendMessage(removalOfStateWithPrefixChannel, { storageKeyPrefix });
    },
  };
});
