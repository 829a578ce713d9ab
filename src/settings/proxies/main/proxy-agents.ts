import { once } from "node:events";
import type { Agent } from "node:http";
import { type ConnectionOptions, TLSSocket } from "node:tls";
import type { Agent as BaseAgent } from "agent-base";
import { HttpProxyAgent } from "http-proxy-agent";
import { HttpsProxyAgent } from "https-proxy-agent";
import { SocksProxyAgent } from "socks-proxy-agent";
import { getAuthorization, type ProxyServer } from "./proxy-servers.ts";

// The agents tell everybody who listens to a request the address that they were given. So it never has the
// password in it.

export const isInHandshake = (socket: unknown): boolean =>
  socket instanceof TLSSocket && "secureConnecting" in socket && Boolean(socket.secureConnecting);

/** Node.js refuses a socket on which data waits already, as it may during a handshake. */
const handOverOnceSecure = <SomeAgent extends BaseAgent>(agent: SomeAgent): SomeAgent => {
  const connect = agent.connect.bind(agent);

  return Object.assign(agent, {
    connect: async (...parameters: Parameters<typeof connect>) => {
      const socket = await connect(...parameters);

      if (isInHandshake(socket)) {
        await once(socket, "secureConnect");
      }

      return socket;
    },
  });
};

export const createSocksAgent = (server: ProxyServer, security: ConnectionOptions = {}) => {
  const address = Object.assign(new URL(server.address), {
    username: encodeURIComponent(server.username),
    password: encodeURIComponent(server.password),
  });

  const agent = handOverOnceSecure(new SocksProxyAgent(address, security));

  return Object.assign(agent, { proxyUrl: server.address });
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

  const agent = handOverOnceSecure(new HttpsProxyAgent(server.address, options));
  // What it was given is for the connection to the proxy. This is for the one to the host.
  Object.assign(agent.options, security);

  return agent;
};
