import { computed } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { requestFromChannelInjectionToken } from "#shell/messaging/contracts.ts";
import { bindStateInjectable, letGoOfStateInjectable } from "./bound-states.ts";
import { removeStateChannel, removeStateWithPrefixChannel } from "./channels.ts";
import {
  getPersistedInjectionToken,
  type PersistableState,
  removeManyPersistedStatesInjectionToken,
  type StorageKey,
} from "./contracts.ts";
import { isDeep } from "./snapshots.ts";
import { describeKey, toValidKey, toValidKeyPrefix } from "./storage-keys.ts";

export const getPersistedInjectable = getInjectable2({
  id: "get-persisted",
  injectionToken: getPersistedInjectionToken,
  consumptions: [requestFromChannelInjectionToken, withOrphanPromiseForInjectionToken],
  instantiate: (di) => {
    const bindState = di.inject(bindStateInjectable);
    const letGoOfState = di.inject(letGoOfStateInjectable)();
    const request = di.inject(requestFromChannelInjectionToken)();
    const send = di.inject(withOrphanPromiseForInjectionToken)()("removal-of-state")(request);

    return () =>
      <State extends PersistableState>(storageKey: StorageKey, localState: State) => {
        const key = toValidKey(storageKey);

        if (isDeep(localState)) {
          throw new Error(
            `Cannot get persisted for ${describeKey(key)} due to observable being deep.`,
          );
        }

        const promise = () => bindState(localState, ...key).initialization as Promise<State>;
        const current = () => asReactive(promise()).get();

        return {
          __persisted: true,
          promise,
          reactive: { current },
          isInitialized: computed(() => current() !== undefined),
          remove: () => send(removeStateChannel, { storageKey: key }),
          letGo: () => letGoOfState(localState),
        };
      };
  },
});

export const removeManyPersistedStatesInjectable = getInjectable2({
  id: "remove-all-persisteds-with-prefix",
  injectionToken: removeManyPersistedStatesInjectionToken,
  consumptions: [requestFromChannelInjectionToken, withOrphanPromiseForInjectionToken],
  instantiate: (di) => {
    const request = di.inject(requestFromChannelInjectionToken)();
    const send = di.inject(withOrphanPromiseForInjectionToken)()("removal-of-states")(request);

    return (prefix) => {
      const storageKeyPrefix = toValidKeyPrefix(prefix);

      return () => send(removeStateWithPrefixChannel, { storageKeyPrefix });
    };
  },
});
