import { getInjectable } from "#core/container/injectable.ts";
import { getPersistedInjectionToken, persistInjectionToken } from "./contracts.ts";

export const persistInjectable = getInjectable({
  id: "persist",
  injectionToken: persistInjectionToken,
  instantiate: (di) => async (storageKey, localState) => {
    const persisted = di.inject(getPersistedInjectionToken)(storageKey, localState);
    await persisted.promise();

    return persisted.letGo;
  },
});
