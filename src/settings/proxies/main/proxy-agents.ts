import type { Agent } from "node:http";
import type { ConnectionOptions } from "node:tls";
import { HttpProxyAgent } from "http-proxy-agent";
import { HttpsProxyAgent } from "https-proxy-agent";
import { SocksProxyAgent } from "socks-proxy-agent";
import { getAuthorization, type ProxyServer } from "./proxy-servers.ts";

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
