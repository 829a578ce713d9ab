import { action, computed, observable } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { migrateInjectionToken } from "#storage/persisted-state/migrations/contracts.ts";
import {
  httpsProxyUserPreferenceInjectionToken,
  httpsProxyUserPreferenceMigrationInjectionToken,
  httpsProxyUserPreferenceStateInjectionToken,
  setHttpsProxyUserPreferenceInjectionToken,
} from "./contracts.ts";

export const httpsProxyUserPreferencePersistentStateInjectable = make(
  "https-proxy-user-preference-persistent-state",
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["https-proxy-user-preferences", "https-proxy"],
      observable.box<string | undefined>(undefined, { deep: false }),
    ),
);

export const httpsProxyUserPreferenceStateInjectable = provide(
  httpsProxyUserPreferenceStateInjectionToken,
  (di) => di.inject(httpsProxyUserPreferencePersistentStateInjectable).promise(),
);

export const setHttpsProxyUserPreferenceInjectable = provide(
  setHttpsProxyUserPreferenceInjectionToken,
  async (di) => {
    const state = await di.inject(httpsProxyUserPreferenceStateInjectionToken);

    return action((address: string | undefined) => state.set(address));
  },
);

export const httpsProxyUserPreferenceInjectable = provide(
  httpsProxyUserPreferenceInjectionToken,
  async (di) => {
    const migrate = await di.inject(
      migrateInjectionToken,
      httpsProxyUserPreferenceMigrationInjectionToken,
    );
    await migrate();

    const state = await di.inject(httpsProxyUserPreferenceStateInjectionToken);

    return computed(() => state.get());
  },
);
