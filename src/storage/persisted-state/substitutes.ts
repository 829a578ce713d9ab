import { computed } from "mobx";
import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import {
  getPersistedInjectionToken,
  type PersistableState,
  removeManyPersistedStatesInjectionToken,
  runExclusivelyInjectionToken,
  type StorageKey,
  untilPersistedInjectionToken,
} from "./contracts.ts";

/** Every state stays as it is, and nobody else sees it. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(
      getPersistedInjectionToken,
      () =>
        () =>
        <State extends PersistableState>(_storageKey: StorageKey, localState: State) => ({
          __persisted: true as const,
          reactive: { current: () => localState },
          promise: async () => localState,
          isInitialized: computed(() => true),
          remove: () => {
            throw new Error("Tried to remove a persisted state without override");
          },
          letGo: () => {},
        }),
    ),
    registerDefaultTestDouble(removeManyPersistedStatesInjectionToken, () => () => () => {}),
    registerDefaultTestDouble(untilPersistedInjectionToken, () => () => async () => {}),
    registerDefaultTestDouble(
      runExclusivelyInjectionToken,
      () => () => (_workId: string, work: () => Promise<void>) => work(),
    ),
  ],
});
