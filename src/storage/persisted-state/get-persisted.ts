/*
 * Turns a key and a local state into a handle that follows the persisted value. The handle binds
 * the state only when it is first used, and the promise and the reactive value both go through the
 * same binding. Removal is asked of main and not done here, since all processes must hear of it in
 * one order.
 */
import { computed } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { askForChangeInjectable } from "./ask-main.ts";
import { bindStateInjectable, letGoOfStateInjectable } from "./bound-states.ts";
import { removeStateChannel, removeStateWithPrefixChannel } from "./channels.ts";
import {
  getPersistedInjectionToken,
  type PersistableState,
  type Predicate,
  type RestoreState,
  removeManyPersistedStatesInjectionToken,
  type StorageKey,
} from "./contracts.ts";
import { isDeep } from "./snapshots.ts";
import { describeKey, toValidKey, toValidKeyPrefix } from "./storage-keys.ts";

const isAnything: Predicate = () => true;

export const getPersistedInjectable = provide(getPersistedInjectionToken, (di) => {
  const letGoOfState = di.inject(letGoOfStateInjectable);
  const askForChange = di.inject(askForChangeInjectable);

  return <State extends PersistableState>(
    storageKey: StorageKey,
    localState: State,
    isExpected = isAnything,
    restore?: RestoreState<State>,
  ) => {
    const key = toValidKey(storageKey);
    // It is only ever given this state.
    const restoreAny = restore as RestoreState<PersistableState> | undefined;

    // Checked before anything is bound, so a deep state throws at the call itself and not later as
    // a rejected promise.
    if (isDeep(localState)) {
      throw new Error(`Cannot get persisted for ${describeKey(key)} due to observable being deep.`);
    }

    const bind = () => di.inject(bindStateInjectable, localState, isExpected, restoreAny, ...key);
    const promise = () => bind().initialization as Promise<State>;

    // Whoever has waited for the promise may read the state before the reactive value has it.
    const current = () =>
      asReactive(promise()).get() ?? (bind().isInitialized() ? localState : undefined);

    // Making the handle binds nothing yet: calling `promise` or `current`, or reading
    // `isInitialized`, which calls `current`, does.
    return {
      __persisted: true,
      promise,
      reactive: { current },
      isInitialized: computed(() => current() !== undefined),
      remove: () => askForChange(removeStateChannel, { storageKey: key }),
      // Takes the state and not the key, as several local states may follow one key.
      letGo: () => letGoOfState(localState),
    };
  };
});

export const removeManyPersistedStatesInjectable = getInjectable2({
  id: "remove-all-persisteds-with-prefix",
  injectionToken: removeManyPersistedStatesInjectionToken,
  instantiate: (di) => {
    const askForChange = di.inject(askForChangeInjectable)();

    // Works in two steps: the prefix is checked as soon as it is given, but removal is asked for
    // only when the returned function is called.
    return (prefix) => {
      const storageKeyPrefix = toValidKeyPrefix(prefix);

      return () => askForChange(removeStateWithPrefixChannel, { storageKeyPrefix });
    };
  },
});
