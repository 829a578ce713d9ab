import { getInjectable, make } from "#core/container/injectable.ts";
import { withErrorLoggingForInjectionToken } from "#core/logging/contracts.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { readSystemProxy, type SystemProxy } from "#desktop/main/system/system-proxy.ts";
import { resolveSystemProxyInjectionToken } from "../contracts.ts";
import { isExcluded } from "./exclusions.ts";
import { loadProxyScriptInjectable } from "./load-proxy-script.ts";
import { askProxyScript } from "./proxy-script.ts";

export const readSystemProxyInjectable = getInjectable({
  id: "read-system-proxy",
  causesSideEffects: true,
  instantiate: () => () => readSystemProxy(),
});

/** As it was last read, since who connects can't wait for it each time. */
export const lastSettingsInjectable = make(
  "last-system-proxy-settings",
  (): { current: SystemProxy | undefined } => ({ current: undefined }),
);

/** The address of the proxy that the environment has for another address, with its password. Or "". */
export const getProxyForUrlInjectable = make("get-proxy-for-url", (di) => {
  const variables = di.inject(environmentVariablesInjectionToken);
  const read = (name: string) => variables.get()[name] || variables.get()[name.toUpperCase()] || "";

  return (address: string): string => {
    const { protocol, hostname } = new URL(address);
    const exclusions = read("no_proxy").split(/[\s,]+/);
    const proxy = read(`${protocol.slice(0, -1)}_proxy`) || read("all_proxy");

    if (!proxy || isExcluded(hostname, exclusions)) {
      return "";
    }

    return proxy.includes("://") ? proxy : `http://${proxy}`;
  };
});

/** The address of the proxy for another address with the login that the environment or the system has for it. Or "". */
export const getProxyWithLoginInjectable = make("get-proxy-with-login", (di) => {
  const getProxyForUrl = di.inject(getProxyForUrlInjectable);
  const lastSettings = di.inject(lastSettingsInjectable);

  return (address: string): string => {
    const settings = lastSettings.current;

    if (settings?.kind !== "manual" || !settings.login) {
      return getProxyForUrl(address);
    }

    const server = address.startsWith("https:") ? settings.https : settings.http;

    return server
      ? Object.assign(new URL(`http://${server.host}:${server.port}`), settings.login).href
      : "";
  };
});

export const resolveSystemProxyInjectable = implement(resolveSystemProxyInjectionToken, (di) => {
  const readSettings = di.inject(readSystemProxyInjectable);
  const lastSettings = di.inject(lastSettingsInjectable);
  const loadScript = di.inject(loadProxyScriptInjectable);
  const getProxyForUrl = di.inject(getProxyForUrlInjectable);
  const withErrorLogging = di.inject(withErrorLoggingForInjectionToken)(
    (_address: string) => "Error resolving proxy",
  );

  const resolveBySettings = async (address: string) => {
    const settings = await readSettings();
    lastSettings.current = settings;

    switch (settings?.kind) {
      case "automatic":
        return askProxyScript(await loadScript(settings.address), address);
      case "manual":
        return chooseServer(settings, new URL(address));
      default:
        return "DIRECT";
    }
  };

  return withErrorLogging(async (address: string) => {
    const answer = await resolveBySettings(address);
    const proxy = answer === "DIRECT" && getProxyForUrl(address);

    return proxy ? toEntry(proxy) : answer;
  });
});

const chooseServer = (
  { http, https, socks, ignoredHosts }: SystemProxy & { readonly kind: "manual" },
  { protocol, hostname }: URL,
) => {
  const server = protocol === "https:" ? https : http;

  if (isExcluded(hostname, ignoredHosts)) {
    return "DIRECT";
  }

  if (server) {
    return `PROXY ${server.host}:${server.port}`;
  }

  return socks ? `SOCKS5 ${socks.host}:${socks.port}` : "DIRECT";
};

/** "http://user:password@10.0.0.5:3128" becomes "HTTP 10.0.0.5:3128". */
const toEntry = (address: string) => {
  const url = URL.parse(address);

  if (!url?.host) {
    // It does not name the address, as that may hold a password.
    throw new Error("The environment variables for proxies hold an invalid address.");
  }

  return `${url.protocol.slice(0, -1).toUpperCase()} ${url.host}`;
};
