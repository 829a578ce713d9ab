import { connectionPath, synchronousRequestPath } from "../../connection/addresses.ts";
import type { Services } from "../../connection/services.ts";
import { createPageConnections, type PageConnections } from "./page-connections.ts";
import { createSessionCookie, type SessionCookie, startPageServer } from "./page-server.ts";
import { makeCertificate, type ServerKey } from "./server-key.ts";

export type Pages<Window> = {
  readonly origin: string;
  readonly cookie: SessionCookie;
  readonly connections: PageConnections<Window>;
  readonly close: () => void;
};

/** Serves the windows' pages, and their connections to us. */
export const servePages = async <Window>(options: {
  readonly serverKey: ServerKey;
  readonly folder: string;
  readonly contentSecurityPolicy: string;
  readonly services: Services<Window>;
}): Promise<Pages<Window>> => {
  const { serverKey, folder, contentSecurityPolicy, services } = options;
  const connections = createPageConnections(services);
  const cookie = createSessionCookie();

  const { origin, close } = await startPageServer({
    certificate: await makeCertificate(serverKey),
    cookie,
    folder,
    contentSecurityPolicy,
    requests: { [synchronousRequestPath]: connections.answerSynchronously },
    upgrades: { [connectionPath]: connections.connect },
  });

  return { origin, cookie, connections, close };
};
