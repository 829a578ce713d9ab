import { randomBytes, timingSafeEqual } from "node:crypto";
import { createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from "node:http2";
import type { AddressInfo, Socket } from "node:net";
import type { Duplex } from "node:stream";
import sirv from "sirv";
import { type Certificate, hostName } from "./server-key.ts";

export type SessionCookie = { readonly name: string; readonly value: string };

export type PageServer = {
  /** For example "https://ostrel.localhost:41234". */
  readonly origin: string;
  readonly close: () => void;
};

export type PageRequestHandler = (
  request: Http2ServerRequest,
  response: Http2ServerResponse,
) => Promise<void>;

export type UpgradeHandler = (request: Http2ServerRequest, socket: Duplex, head: Buffer) => void;

export const createSessionCookie = (): SessionCookie => ({
  name: "ostrel-session",
  value: randomBytes(32).toString("base64url"),
});

const isEqual = (one: string, other: string) => {
  const [bytes, otherBytes] = [Buffer.from(one), Buffer.from(other)];

  return bytes.length === otherBytes.length && timingSafeEqual(bytes, otherBytes);
};

const hasCookie = (header: string | undefined, { name, value }: SessionCookie) =>
  (header ?? "").split("; ").some((cookie) => isEqual(cookie, `${name}=${value}`));

export const refuseUpgrade = (socket: Duplex) => {
  socket.end("HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n");
};

/**
 * Serves the windows' pages on the loopback address, to our own browser alone: it has the session
 * cookie, and only pages of ours may call from within it. Everybody else gets 401 and nothing more.
 */
export const startPageServer = async (options: {
  readonly certificate: Certificate;
  readonly cookie: SessionCookie;
  readonly folder: string;
  readonly contentSecurityPolicy: string;
  /** What is no file, by its path. */
  readonly requests: Readonly<Record<string, PageRequestHandler>>;
  readonly upgrades: Readonly<Record<string, UpgradeHandler>>;
}): Promise<PageServer> => {
  const { certificate, cookie, folder, contentSecurityPolicy, requests, upgrades } = options;
  const policy = `frame-ancestors 'none'; ${contentSecurityPolicy}`;

  const files = sirv(folder, {
    dev: true,
    etag: true,
    setHeaders: (response) => {
      response.setHeader("Cache-Control", "no-cache");
      response.setHeader("Content-Security-Policy", policy);
      response.setHeader("X-Content-Type-Options", "nosniff");
    },
  });

  const server = createSecureServer({ ...certificate, allowHTTP1: true });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(0, "127.0.0.1", resolve);
  });

  const origin = `https://${hostName}:${(server.address() as AddressInfo).port}`;

  const isOurs = ({ headers }: Http2ServerRequest) =>
    hasCookie(headers.cookie, cookie) &&
    (headers.origin === undefined || headers.origin === origin);

  // A caller that holds on to its connection does not keep the application from ending.
  server.on("connection", (socket: Socket) => socket.unref());

  server.on("request", (request, response) => {
    if (!isOurs(request)) {
      response.writeHead(401).end("Unauthorized");
      return;
    }

    const handler = requests[request.url];

    if (handler) {
      handler(request, response).catch(() => response.destroy());
    } else {
      files(request as never, response as never, () => void response.writeHead(404).end());
    }
  });

  server.on("upgrade", (request: Http2ServerRequest, socket: Duplex, head: Buffer) => {
    const handler = upgrades[request.url];

    // A page says with every upgrade where it comes from.
    if (handler && isOurs(request) && request.headers.origin === origin) {
      handler(request, socket, head);
    } else {
      refuseUpgrade(socket);
    }
  });

  return { origin, close: () => server.close() };
};
