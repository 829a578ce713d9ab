import { type ClientRequest, Agent as HttpAgent } from "node:http";
import { Agent as HttpsAgent } from "node:https";
import { isIP, type Socket, setDefaultAutoSelectFamilyAttemptTimeout } from "node:net";
import { networkInterfaces } from "node:os";
import {
  type ConnectionOptions,
  checkServerIdentity,
  createSecureContext,
  getCACertificates,
  type SecureContextOptions,
} from "node:tls";
import { isExcluded } from "#settings/proxies/main/exclusions.ts";
import {
  createHttpAgent,
  createSocksAgent,
  isInHandshake,
} from "#settings/proxies/main/proxy-agents.ts";
import { isSocks } from "#settings/proxies/main/proxy-servers.ts";

export type ConnectionSettings = {
  readonly server: string;
  readonly proxy: string | undefined;
  readonly serverName: string | undefined;
  readonly isUnverified: boolean;
  readonly authorities: string | undefined;
  readonly certificate: string | undefined;
  readonly key: string | undefined;
};

/** Servers and what stands before them drop connections that nobody uses, mostly after a minute. */
const longestRest = 30_000;

const { HTTPS_PROXY, https_proxy, HTTP_PROXY, http_proxy, NO_PROXY, no_proxy } = process.env;

/** "example.com:8443" stands for that port only. */
const splitPort = (exclusion: string) => /^([^:]+|\[.*\]):(\d+)$/.exec(exclusion)?.slice(1) ?? [];

export const getPort = ({ port, protocol }: URL): string =>
  port || (protocol === "https:" ? "443" : "80");

const findProxy = ({ server, proxy }: ConnectionSettings) => {
  const address = new URL(server);
  const { protocol, hostname } = address;
  const exclusions = (NO_PROXY ?? no_proxy ?? "")
    .split(/[\s,]+/)
    .filter(Boolean)
    .flatMap((exclusion) => {
      const [host, ofPort] = splitPort(exclusion);

      if (host === undefined) {
        return [exclusion];
      }

      return ofPort === getPort(address) ? [host.replace(/^\[|\]$/g, "")] : [];
    });
  const isLocal = isExcluded(hostname, ["localhost", "127.0.0.0/8", "::1"]);

  if (proxy) {
    return proxy;
  }

  if (isLocal || isExcluded(hostname, exclusions)) {
    return undefined;
  }

  const found = protocol === "https:" ? HTTPS_PROXY || https_proxy : HTTP_PROXY || http_proxy;

  return found && !found.includes("://") ? `http://${found}` : found;
};

/** An address can't be asked for by name, only be looked for in the certificate. */
const expectServer = (name: string): ConnectionOptions =>
  isIP(name)
    ? {
        servername: "",
        checkServerIdentity: (_, certificate) => checkServerIdentity(name, certificate),
      }
    : { servername: name };

/** Keeps connections to a cluster for the next request. */
export const createConnections = (settings: ConnectionSettings): HttpAgent => {
  const { server, serverName, isUnverified, authorities, certificate, key } = settings;
  const isSecure = server.startsWith("https:");
  const proxy = findProxy(settings);
  const keeping = { keepAlive: true, timeout: longestRest };

  const trusted: SecureContextOptions = {
    ca: authorities ?? [...getCACertificates("default"), ...getCACertificates("system")],
    // Whoever is named as an authority is trusted, whether or not another authority stands above.
    allowPartialTrustChain: true,
  };

  const security = isSecure
    ? {
        secureContext: createSecureContext({
          ...trusted,
          ...(certificate && { cert: certificate }),
          ...(key && { key }),
        }),
        rejectUnauthorized: !isUnverified,
        ...(serverName && expectServer(serverName)),
      }
    : {};

  if (!proxy) {
    return isSecure ? new HttpsAgent({ ...keeping, ...security }) : new HttpAgent(keeping);
  }

  const { protocol, host, username, password } = new URL(proxy);
  const proxyServer = {
    // As kubectl does, the proxy looks the cluster's name up: it may be known only there.
    address: `${protocol.replace(/^socks5?:$/, "socks5h:")}//${host}`,
    username: decodeURIComponent(username),
    password: decodeURIComponent(password),
  };
  const agent = isSocks(proxyServer)
    ? createSocksAgent(proxyServer, keeping)
    : createHttpAgent(proxyServer, keeping, isSecure);
  // These are for the connection to the cluster. What the agent was given is for that to the proxy.
  Object.assign((agent as HttpsAgent).options, security);

  return agent;
};

/** Lets the next request make a new one. */
export const dropKeptConnections = (agent: HttpAgent): void => {
  for (const kept of Object.values(agent.freeSockets)) {
    kept?.forEach((socket) => void socket.destroy());
  }
};

// Where a host has several addresses, each gets so many milliseconds: on a slow line, connecting takes longer than
// the fourth part of a second that it gets otherwise.
setDefaultAutoSelectFamilyAttemptTimeout(4_000);

const sockets = new Set<Socket>();

type ProxyAnswer = { readonly statusCode: number; readonly statusText: string };

/** In milliseconds. The system alone would try for minutes, while the user waits. */
const longestConnecting = 15_000;

/** Gives up a connection that does not come about, or can't carry anything any more. Meant for every request. */
export const watchConnection = (request: ClientRequest): void => {
  // What a proxy answers in its place would look like the cluster's.
  request.once("proxyConnect", ({ statusCode, statusText }: ProxyAnswer) => {
    if (statusCode !== 200) {
      const reason = `${statusCode} ${statusText}`.trim();
      request.destroy(new Error(`The proxy refuses the connection: ${reason}`));
    }
  });

  const timer = setTimeout(
    () => request.destroy(new Error(`No connection within ${longestConnecting / 1_000} s`)),
    longestConnecting,
  );
  const stopWaiting = () => clearTimeout(timer);
  request.once("close", stopWaiting);

  request.once("socket", (socket) => {
    if (sockets.has(socket)) {
      stopWaiting();
      return;
    }

    sockets.add(socket);
    socket.once("close", () => sockets.delete(socket));
    // Gives a silent connection up after half a minute.
    socket.setKeepAlive(true, 15_000, 5_000, 3);

    if (isInHandshake(socket)) {
      socket.once("secureConnect", stopWaiting);
    } else if (socket.connecting) {
      socket.once("connect", stopWaiting);
    } else {
      stopWaiting();
    }
  });
};

const pause = 5_000;
const longestStandstill = 15_000;

/**
 * Ends connections that can't carry anything any more, since nobody else tells: those from an address that
 * this computer no longer has, and all of them once it has slept.
 */
export const endLostConnections = (): void => {
  let lastLook = Date.now();

  setInterval(() => {
    const hasSlept = Date.now() - lastLook > longestStandstill;
    lastLook = Date.now();

    if (sockets.size === 0) {
      return;
    }

    const addresses = new Set(
      Object.values(networkInterfaces()).flatMap((some = []) => some.map(({ address }) => address)),
    );

    const isGone = (address: string | undefined) =>
      address !== undefined && !addresses.has(address.replace(/^::ffff:|%.*$/g, ""));

    for (const socket of sockets) {
      if (hasSlept || isGone(socket.localAddress)) {
        socket.destroy(new Error("The network has changed"));
      }
    }
  }, pause);
};
