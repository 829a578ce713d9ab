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

/**
 * The whole address of a proxy that somebody has written down: "proxy.corp:3128" is one as well, though it reads
 * like an address of the scheme "proxy.corp". Nothing for what names no host.
 */
export const readProxyAddress = (written = ""): string | undefined => {
  const address = /^[\w+.-]+:\/\//.test(written) ? written : `http://${written}`;

  // Chromium would take blanks for a part of the host's name.
  return URL.parse(address)?.host && !/\s/.test(address) ? address : undefined;
};

/** What is said of a text that is no address of a proxy. */
export const describeProblemOfProxy = (written: string): string | undefined =>
  readProxyAddress(written)
    ? undefined
    : "This is no address of a proxy, so it is not used. Write it like http://proxy.acme.org:8080";
