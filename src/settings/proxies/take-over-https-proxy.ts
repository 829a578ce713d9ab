import { runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { awaitInitializationOrTimeout } from "#core/utilities/promises/await-initialization.ts";
import {
  legacyHttpsProxyPreferenceInjectable,
  userPreferencesPersistentStorageInjectable,
} from "#settings/user-preferences/contracts.ts";
import { untilPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  httpsProxyUserPreferenceMigrationInjectionToken,
  httpsProxyUserPreferenceStateInjectionToken,
} from "./contracts.ts";

/** Older versions kept the HTTPS proxy among the preferences. It leaves them once it is stored elsewhere. */
export const takeOverHttpsProxyInjectable = make(
  "take-over-https-proxy-of-older-versions",
  (di) => async () => {
    const { waitUntilInitialized } = await di.inject(userPreferencesPersistentStorageInjectable);
    await awaitInitializationOrTimeout(waitUntilInitialized, {
      delay: di.inject(delayInjectionToken),
      logWarning: di.inject(logWarningInjectionToken),
      timeoutMs: 5_000,
      context: "take-over-https-proxy",
      storageName: "userPreferencesPersistentStorage",
    });

    const old = di.inject(legacyHttpsProxyPreferenceInjectable);

    if (old.get()) {
      const current = await di.inject(httpsProxyUserPreferenceStateInjectionToken);
      runInAction(() => current.set(current.get() ?? old.get()));
      await di.inject(untilPersistedInjectionToken)();
      runInAction(() => old.set(undefined));
    }
  },
);

export const httpsProxyMigrationInjectable = getInjectable({
  id: "https-proxy-migration",
  injectionToken: httpsProxyUserPreferenceMigrationInjectionToken,
  instantiate: (di) => ({ orderNumber: 10, migrate: di.inject(takeOverHttpsProxyInjectable) }),
});
