import { unescape as decode } from "node:querystring";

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
 * Reads "SOCKS5 10.0.0.5:1080". The user's name and password are those of the known address if that names
 * the same host and port.
 */
export const parseProxyEntry = (
  entry: string,
  knownAddress: URL | undefined,
): ProxyServer | undefined => {
  const [type = "", target = ""] = entry.split(/\s+/);
  const scheme = schemes.get(type);

  if (type === "DIRECT") {
    return undefined;
  }

  if (!scheme) {
    throw new Error(`Could not determine proxy type for: ${entry}`);
  }

  // An address leaves out the usual port, a setting may name it.
  const isKnown = knownAddress?.host === URL.parse(`http://${target}`)?.host;
  const known = isKnown ? knownAddress : undefined;

  return {
    address: `${scheme}://${target}`,
    username: decode(known?.username ?? ""),
    password: decode(known?.password ?? ""),
  };
};

export const isSocks = ({ address }: ProxyServer): boolean => address.startsWith("socks");

/** The header that tells an HTTP proxy of the user. */
export const getAuthorization = ({ username, password }: ProxyServer): string | undefined =>
  username || password
    ? `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`
    : undefined;
