import { action, computed, observable } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { migrateInjectionToken } from "#storage/persisted-state/migrations/contracts.ts";
import {
  httpsProxyUserPreferenceInjectionToken,
  httpsProxyUserPreferenceMigrationInjectionToken,
  httpsProxyUserPreferenceStateInjectionToken,
  setHttpsProxyUserPreferenceInjectionToken,
} from "./contracts.ts";

export const httpsProxyUserPreferencePersistentStateInjectable = getInjectable({
  id: "https-proxy-user-preference-persistent-state",
  instantiate: (di) =>
    di.inject(getPersistedInjectionToken)(
      ["https-proxy-user-preferences", "https-proxy"],
      observable.box<string | undefined>(undefined, { deep: false }),
    ),
});

export const httpsProxyUserPreferenceStateInjectable = getInjectable({
  id: "https-proxy-user-preference-state",
  injectionToken: httpsProxyUserPreferenceStateInjectionToken,
  instantiate: (di) => di.inject(httpsProxyUserPreferencePersistentStateInjectable).promise(),
});

export const setHttpsProxyUserPreferenceInjectable = getInjectable({
  id: "set-https-proxy-user-preference",
  injectionToken: setHttpsProxyUserPreferenceInjectionToken,
  instantiate: async (di) => {
    const state = await di.inject(httpsProxyUserPreferenceStateInjectionToken);

    return action((address: string | undefined) => state.set(address));
  },
});

export const httpsProxyUserPreferenceInjectable = getInjectable({
  id: "https-proxy-user-preference",
  injectionToken: httpsProxyUserPreferenceInjectionToken,
  instantiate: async (di) => {
    const migrate = await di.inject(
      migrateInjectionToken,
      httpsProxyUserPreferenceMigrationInjectionToken,
    );
    await migrate();

    const state = await di.inject(httpsProxyUserPreferenceStateInjectionToken);

    return computed(() => state.get());
  },
});
