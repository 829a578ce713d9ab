import type { IComputedValue, IObservableValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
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

/** What Node.js adds to errors of certificates, for who starts it himself. */
const adviceOfPlatform =
  /; if the root CA is installed locally, try running Node\.js with --use-system-ca/g;

const adviceOnCertificates =
  '. If your company\'s proxy makes this certificate, have your system trust its authority and restart Ostrel, or turn on "Allow untrusted Certificate Authorities" in Preferences > Proxy';

/** The text of an error of the application's own connections, with what the user can do about a certificate. */
export const formatConnectionError = (error: unknown): string =>
  formatUnknownError(error).replace(adviceOfPlatform, adviceOnCertificates);

/** The same for a server whose certificate the user has approved himself, which no setting changes. */
export const formatErrorOfApprovedServer = (error: unknown): string =>
  formatUnknownError(error).replace(adviceOfPlatform, "");
