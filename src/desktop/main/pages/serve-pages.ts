/*
 * Puts together the server for the windows' pages and what their connections need. The connections
 * are made from the given services, and the server hands them synchronous requests under one path
 * and upgrades under another. The certificates come from the server key and are awaited first,
 * because the server takes them when it starts. The result is that server with its cookie,
 * connections and certificate text added.
 */
import { connectionPath, synchronousRequestPath } from "../../connection/addresses.ts";
import type { Services } from "../../connection/services.ts";
import { createPageConnections, type PageConnections } from "./page-connections.ts";
import {
  createSessionCookie,
  type PageServer,
  type SessionCookie,
  startPageServer,
} from "./page-server.ts";
import { makeCertificates, type ServerKey } from "./server-key.ts";

export type Pages<Window> = PageServer & {
  /** By which the server is known, as a PEM text. */
  readonly certificate: string;
  readonly cookie: SessionCookie;
  readonly connections: PageConnections<Window>;
};

/** Serves the windows' pages, and their connections to us. */
export const servePages = async <Window>(options: {
  readonly serverKey: ServerKey;
  readonly port: number;
  readonly folder: string;
  readonly contentSecurityPolicy: string;
  readonly services: Services<Window>;
}): Promise<Pages<Window>> => {
  const { serverKey, port, folder, contentSecurityPolicy, services } = options;
  const connections = createPageConnections(services);
  const cookie = createSessionCookie();

  const certificates = await makeCertificates(serverKey);

  const server = await startPageServer({
    certificates,
    port,
    cookie,
    folder,
    contentSecurityPolicy,
    requests: { [synchronousRequestPath]: connections.answerSynchronously },
    upgrades: { [connectionPath]: connections.connect },
  });

  // certificates.own holds the private key too; only its certificate text is handed on here.
  return { ...server, certificate: certificates.own.cert, cookie, connections };
};
