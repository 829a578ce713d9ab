import { getInjectable2 } from "#core/container/injectable.ts";
import { getPersistedInjectionToken, persistInjectionToken } from "./contracts.ts";

export const persistInjectable = getInjectable2({
  id: "persist",
  injectionToken: persistInjectionToken,
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getGetPersisted = di.inject(getPersistedInjectionToken);

    return () => async (storageKey, localState) => {
      const persisted = getGetPersisted()(storageKey, localState);
      await persisted.promise();

      return persisted.letGo;
    };
  },
});
