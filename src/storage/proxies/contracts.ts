import type { IObservableValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Migration } from "#storage/persisted-state/migrations/contracts.ts";

/** The address of the HTTPS proxy that the user has set, there once it has loaded. */
export const httpsProxyUserPreferenceStateInjectionToken = getInjectionToken2<
  () => Promise<IObservableValue<string | undefined>>
>({ id: "https-proxy-user-preference-state", cardinality: "one" })();

/** Run before anybody reads that address. */
export const httpsProxyUserPreferenceMigrationInjectionToken = getInjectionToken2<() => Migration>({
  id: "https-proxy-user-preference-migration",
  cardinality: "zero-or-many",
})();
