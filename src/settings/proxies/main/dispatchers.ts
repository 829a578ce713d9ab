import { EventEmitter } from "node:events";
import type { ClientRequest } from "node:http";
import type { Agent as HttpsAgent } from "node:https";
import type { Socket } from "node:net";
import { createSecureContext } from "node:tls";
import { isEqual } from "es-toolkit";
import { Agent, buildConnector, type Dispatcher, Pool, ProxyAgent } from "undici";
import { isExcluded } from "./exclusions.ts";
import { PacProxyAgent, type Route } from "./pac-proxy-agent.ts";
import { createSocksAgent } from "./proxy-agents.ts";
import { getAuthorization, isSocks, type ProxyServer } from "./proxy-servers.ts";

// `fetch` takes no agents of Node's HTTP clients. It has dispatchers.

/** Clusters are reached through proxies of our own. No other proxy can reach this computer. */
const thisComputer = ["localhost", "127.0.0.0/8", "::1"];

/** Finds the route of every request anew, also of those that follow a redirection. */
export const createRoutingDispatcher = (
  findRoute: (origin: string) => Promise<Route>,
): Dispatcher => {
  // Each keeps its connections. There are as many as there are proxies in use, and changes of settings.
  const known: { readonly route: Route; readonly dispatcher: Dispatcher }[] = [];

  const findDispatcher = async (origin: string) => {
    const route = await findRoute(origin);
    const found = known.find((other) => isEqual(other.route, route));

    if (found) {
      return found.dispatcher;
    }

    const dispatcher = createDispatcher(route);
    known.push({ route, dispatcher });

    return dispatcher;
  };

  return new Agent().compose((dispatchDirectly) => (options, handler) => {
    const { protocol, hostname } = new URL(String(options.origin));

    if (isExcluded(hostname, thisComputer)) {
      return dispatchDirectly(options, handler);
    }

    findDispatcher(`${protocol}//${hostname}`)
      .then((dispatcher) => dispatcher.dispatch(options, handler))
      .catch((error) => handler.onResponseError?.(null as never, error));

    return true;
  });
};

const dispatchersOfAgents = new WeakMap<object, Dispatcher>();

/** Connects as an agent of Node's HTTP clients would: by its proxies, or with its own certificates. */
export const getDispatcherOfAgent = (agent: object): Dispatcher => {
  const dispatcher =
    dispatchersOfAgents.get(agent) ??
    (agent instanceof PacProxyAgent
      ? createRoutingDispatcher((origin) => agent.findRoute(origin))
      : new Agent({ connect: (agent as HttpsAgent).options as buildConnector.BuildOptions }));
  dispatchersOfAgents.set(agent, dispatcher);

  return dispatcher;
};

const createDispatcher = ({ proxy, security: { ca, ...security } }: Route): Dispatcher => {
  // Reading a hundred certificates takes its time, which connections then don't need.
  const connect = { ...security, secureContext: createSecureContext(ca && { ca }) };

  if (!proxy) {
    return new Agent({ connect });
  }

  if (isSocks(proxy)) {
    return new Agent({ connect: connectThroughSocks(proxy, buildConnector(connect)) });
  }

  const token = getAuthorization(proxy);
  const connectToProxy = buildConnector(connect);

  return new ProxyAgent({
    uri: proxy.address,
    requestTls: connect,
    // The name would be the proxy's host, and is refused where that is an address.
    clientFactory: (origin) =>
      new Pool(origin, {
        connect: ({ servername: _, ...options }, callback) => connectToProxy(options, callback),
      }),
    // Many proxies allow tunnels only for secure connections.
    proxyTunnel: false,
    ...(token && { token }),
  });
};

const connectThroughSocks = (
  proxy: ProxyServer,
  connectSecurely: buildConnector.connector,
): buildConnector.connector => {
  const agent = createSocksAgent(proxy);
  // Only listeners of the request would hear of it.
  const request = new EventEmitter() as ClientRequest;

  return (options, callback) => {
    const isSecure = options.protocol === "https:";
    const destination = {
      host: options.hostname,
      port: Number(options.port || (isSecure ? 443 : 80)),
    };

    agent.connect(request, { ...destination, secureEndpoint: false }).then(
      (socket) =>
        isSecure
          ? connectSecurely({ ...options, httpSocket: socket as Socket }, callback)
          : callback(null, socket as Socket),
      (error) => callback(error, null),
    );
  };
};
