import type { IComputedValue, IObservableValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Migration } from "#storage/persisted-state/migrations/contracts.ts";

/** The address of the HTTPS proxy that the user has set, there once it has loaded. */
export const httpsProxyUserPreferenceStateInjectionToken = getServiceInjectionToken<
  Promise<IObservableValue<string | undefined>>
>("https-proxy-user-preference-state");

/** Run before anybody reads that address. */
export const httpsProxyUserPreferenceMigrationInjectionToken = getInjectionToken2<() => Migration>({
  id: "https-proxy-user-preference-migration",
  cardinality: "zero-or-many",
})();

/** The address of the proxy for its readers: there once older versions' values have been taken over. */
export const httpsProxyUserPreferenceInjectionToken = getServiceInjectionToken<
  Promise<IComputedValue<string | undefined>>
>("https-proxy-user-preference");

export const setHttpsProxyUserPreferenceInjectionToken = getServiceInjectionToken<
  Promise<(address: string | undefined) => void>
>("set-https-proxy-user-preference");

/**
 * How the system wants an address to be reached, in the words of proxy scripts: "DIRECT", or
 * "PROXY proxy.corp:3128; DIRECT".
 */
export const resolveSystemProxyInjectionToken =
  getSharedFunction<(address: string) => Promise<string>>("resolve-system-proxy");
