import { type Agent as AnyAgent, type ClientRequest, globalAgent } from "node:http";
import { globalAgent as globalHttpsAgent, Agent as HttpsAgent } from "node:https";
import { isIPv6 } from "node:net";
import { Agent, type AgentConnectOpts } from "agent-base";
import { uniqBy } from "es-toolkit";
import type { Log } from "#core/logging/contracts.ts";
import { readProxyAddress } from "../contracts.ts";
import { isSocks, type ProxyServer, parseProxyEntry } from "./proxy-servers.ts";

type Certificates = string | Buffer | readonly (string | Buffer)[];

/** Each value can also come from a function, which is asked anew for every connection. */
export type PacProxyAgentOptions = {
  readonly ca?: Certificates;
  readonly getLazyCa?: () => Promise<Certificates | undefined>;
  /** Goes before what the system says. */
  readonly userProxyUrl?: string;
  readonly getLazyUserProxyUrl?: () => Promise<string | undefined>;
  readonly getLazyRejectUnauthorized?: () => Promise<boolean | undefined>;
  /** For how many milliseconds the system's answer holds. */
  readonly cacheTTL?: number;
};

export type Security = {
  readonly ca?: (string | Buffer)[];
  readonly rejectUnauthorized?: boolean;
};

/** How connections to an origin are made. */
export type Route = {
  /** In the words of proxy scripts: "PROXY 10.0.0.5:3128". */
  readonly entry: string;
  /** Missing when the host is reached directly. */
  readonly proxy: ProxyServer | undefined;
  readonly security: Security;
};

/**
 * An agent for Node's HTTP clients that decides anew for every connection how to reach the host: directly,
 * or through the proxy of the user or the system.
 */
export class PacProxyAgent extends Agent {
  readonly proxyStringCache = new Map<
    string,
    { readonly proxyString: string; readonly updatedAt: number }
  >();
  readonly getProxyString: (origin: string) => Promise<string | undefined>;
  readonly getProxyForUrl: (origin: string) => string;
  readonly pacProxyAgentOptions: PacProxyAgentOptions;
  readonly logger: { readonly logWarning: Log } | undefined;

  constructor(
    source: Pick<PacProxyAgent, "getProxyString" | "getProxyForUrl">,
    options: PacProxyAgentOptions = {},
    logger?: PacProxyAgent["logger"],
  ) {
    super();
    this.getProxyString = source.getProxyString;
    this.getProxyForUrl = source.getProxyForUrl;
    this.pacProxyAgentOptions = options;
    this.logger = logger;
  }

  async connect(request: ClientRequest, { secureEndpoint, host = "" }: AgentConnectOpts) {
    const scheme = secureEndpoint ? "https" : "http";
    const route = await this.findRoute(`${scheme}://${isIPv6(host) ? `[${host}]` : host}`);
    const agent = await createAgent(route, secureEndpoint);
    request.emit("proxy", { proxy: route.entry, socket: agent });

    return agent;
  }

  /** For an origin without its port, as in "https://example.com". */
  async findRoute(origin: string): Promise<Route> {
    const userProxy = await this.loadUserProxy();
    const entry = userProxy ? `PROXY ${userProxy.host}` : await this.askForEntry(origin);
    const proxy = parseProxyEntry(entry, userProxy ?? this.findEnvironmentProxy(origin, entry));

    return { entry, proxy, security: await this.loadSecurity() };
  }

  private async loadUserProxy() {
    const { getLazyUserProxyUrl, userProxyUrl } = this.pacProxyAgentOptions;
    const address = await this.resolveLazy(
      getLazyUserProxyUrl,
      "Failed to load user proxy URL, falling back to static option",
      userProxyUrl,
    );
    const proxy = parseProxy(address);

    if (address && !proxy) {
      // The error would tell the address, and with it the password.
      this.warn("Failed to parse user proxy URL, falling back to system proxy");
    }

    return proxy;
  }

  private findEnvironmentProxy(origin: string, entry: string) {
    const proxy = parseProxy(this.getProxyForUrl(origin));

    // No script may have a password sent openly that is meant for a secure connection.
    return proxy?.protocol === "https:" && !entry.startsWith("HTTPS") ? undefined : proxy;
  }

  /** Only the first entry counts, as the connection is made by the agent that is chosen here. */
  private async askForEntry(origin: string) {
    const { cacheTTL = 60_000 } = this.pacProxyAgentOptions;
    const known = this.proxyStringCache.get(origin);

    if (!known || Date.now() - known.updatedAt > cacheTTL) {
      try {
        const proxyString = (await this.getProxyString(origin)) || "DIRECT";
        this.proxyStringCache.set(origin, { proxyString, updatedAt: Date.now() });
      } catch (error) {
        this.warn("Failed to get proxy string, fall back to cached value or DIRECT", error);
      }
    }

    const { proxyString = "DIRECT" } = this.proxyStringCache.get(origin) ?? {};
    const entry = proxyString
      .split(";")
      .map((text) => text.trim())
      .find(Boolean);

    if (!entry) {
      throw new Error("Failed to establish a socket connection to proxies: []");
    }

    return entry;
  }

  private async loadSecurity(): Promise<Security> {
    const { ca, getLazyCa, getLazyRejectUnauthorized } = this.pacProxyAgentOptions;
    const certificates = await this.resolveLazy(
      getLazyCa,
      "Failed to load CA certificates, falling back to static option",
      ca,
    );
    const rejectUnauthorized = await this.resolveLazy(
      getLazyRejectUnauthorized,
      "Failed to load the certificate-trust setting, keeping verification strict",
    );
    const trusted = uniqBy(
      [certificates ?? [], globalHttpsAgent.options.ca ?? []].flat(),
      (certificate) => certificate.toString("latin1"),
    );

    return {
      ...(trusted.length > 0 && { ca: trusted }),
      ...(rejectUnauthorized !== undefined && { rejectUnauthorized }),
    };
  }

  private async resolveLazy<Value>(
    getter: (() => Promise<Value>) | undefined,
    warning: string,
    fallback?: Value,
  ): Promise<Value | undefined> {
    try {
      return getter ? await getter() : fallback;
    } catch (error) {
      this.warn(warning, error);

      return fallback;
    }
  }

  private warn(message: string, ...data: readonly unknown[]) {
    this.logger?.logWarning(`[PacProxyAgent]: ${message}`, ...data);
  }
}

const parseProxy = (written: string | undefined) =>
  URL.parse(readProxyAddress(written) ?? "") ?? undefined;

const createAgent = async ({ proxy, security }: Route, isSecure: boolean): Promise<AnyAgent> => {
  if (!proxy) {
    return isSecure ? new HttpsAgent(security) : globalAgent;
  }

  const { createHttpAgent, createSocksAgent } = await import("./proxy-agents.ts");

  return isSocks(proxy)
    ? createSocksAgent(proxy, security)
    : createHttpAgent(proxy, security, isSecure);
};
