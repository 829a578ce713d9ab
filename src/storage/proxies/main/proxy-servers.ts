import type { Agent } from "node:http";
import { unescape as decode } from "node:querystring";
import type { ConnectionOptions } from "node:tls";
import { HttpProxyAgent } from "http-proxy-agent";
import { HttpsProxyAgent } from "https-proxy-agent";
import { SocksProxyAgent } from "socks-proxy-agent";

export type ProxyServer = {
  /** "http://10.0.0.5:3128", without the password, so that it may be logged. */
  readonly address: string;
  readonly username: string;
  readonly password: string;
};

/** The words that proxy scripts and settings have for the kinds of servers. */
const schemes = new Map([
  ["PROXY", "http"],
  ["HTTP", "http"],
  ["HTTPS", "https"],
  ["SOCKS", "socks"],
  ["SOCKS5", "socks"],
  ["SOCKS5H", "socks"],
  ["SOCKS4", "socks4a"],
  ["SOCKS4A", "socks4a"],
]);

/**
 * Reads "SOCKS5 10.0.0.5:1080". The user's name and password are those of the known address that names the
 * same host and port.
 */
export const parseProxyEntry = (
  entry: string,
  knownAddresses: readonly (URL | undefined)[],
): ProxyServer | undefined => {
  const [type = "", target = ""] = entry.split(/\s+/);
  const scheme = schemes.get(type);

  if (type === "DIRECT") {
    return undefined;
  }

  if (!scheme) {
    throw new Error(`Could not determine proxy type for: ${entry}`);
  }

  const known = knownAddresses.find((address) => address?.host === target);

  return {
    address: `${scheme}://${target}`,
    username: decode(known?.username ?? ""),
    password: decode(known?.password ?? ""),
  };
};

export const isSocks = ({ address }: ProxyServer): boolean => address.startsWith("socks");

/** What an HTTP proxy is told of the user. */
export const getAuthorization = ({ username, password }: ProxyServer): string | undefined =>
  username || password
    ? `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`
    : undefined;

// The agents tell everybody who listens to a request the address that they were given. So it never has the
// password in it.

export const createSocksAgent = (server: ProxyServer, security: ConnectionOptions = {}) => {
  const address = Object.assign(new URL(server.address), {
    username: encodeURIComponent(server.username),
    password: encodeURIComponent(server.password),
  });

  return Object.assign(new SocksProxyAgent(address, security), { proxyUrl: server.address });
};

export const createHttpAgent = (
  server: ProxyServer,
  security: ConnectionOptions,
  isSecure: boolean,
): Agent => {
  const authorization = getAuthorization(server);
  const options = {
    ...security,
    headers: authorization ? { "Proxy-Authorization": authorization } : {},
  };

  if (!isSecure) {
    return new HttpProxyAgent(server.address, options);
  }

  const agent = new HttpsProxyAgent(server.address, options);
  // What it was given is for the connection to the proxy. This is for the one to the host.
  Object.assign(agent.options, security);

  return agent;
};
