import { provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken, persistInjectionToken } from "./contracts.ts";

export const persistInjectable = provide(
  persistInjectionToken,
  (di) => async (storageKey, localState) => {
    const persisted = di.inject(getPersistedInjectionToken)(storageKey, localState);
    await persisted.promise();

    return persisted.letGo;
  },
);
