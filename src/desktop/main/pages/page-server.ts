import { randomBytes, timingSafeEqual } from "node:crypto";
import { once } from "node:events";
import { createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from "node:http2";
import type { AddressInfo, Server, Socket } from "node:net";
import type { Duplex } from "node:stream";
import sirv from "sirv";
import { hostsForStreams } from "../../connection/addresses.ts";
import { type Certificates, hostName } from "./server-key.ts";

export type SessionCookie = { readonly name: string; readonly value: string };

/**
 * Answers what begins with a path of its own, and all that is asked of other hosts than ours: those below it,
 * and the bare address. Every program on this computer can ask. Only `isFromPage` tells that the script of a
 * page of ours does: nothing else of a page is ever loaded from there.
 */
export type FurtherRequests = {
  readonly path: string;
  /** Whether it answers at a host below ours. Each gets a certificate, which is kept. */
  readonly isKnownHost: (name: string) => boolean;
  readonly answer: (
    request: Http2ServerRequest,
    response: Http2ServerResponse,
    isFromPage: boolean,
  ) => void;
  readonly connect: (
    request: Http2ServerRequest,
    socket: Duplex,
    head: Buffer,
    isFromPage: boolean,
  ) => void;
};

/** A page for a frame of ours, which runs what we don't trust. */
export type LonePage = { readonly html: string; readonly contentSecurityPolicy: string };

export type PageServer = {
  /** For example "https://ostrel.localhost:41234". */
  readonly origin: string;
  readonly serveFurther: (requests: FurtherRequests) => void;
  /**
   * Answers with one page, and with nothing else, at a host of its own: `serveAlone("surveys", …)` gives
   * "https://surveys.ostrel.localhost:41234". Only our pages can show it in a frame.
   */
  readonly serveAlone: (name: string, getPage: () => Promise<LonePage>) => string;
  readonly close: () => void;
  /** Goes on, but keeps no process from ending. */
  readonly unref: () => void;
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

const refuseAll: Pick<FurtherRequests, "answer" | "connect"> = {
  answer: (_request, response) => void response.writeHead(401).end("Unauthorized"),
  connect: (_request, socket) => refuseUpgrade(socket),
};

const streamNames = new Set(hostsForStreams.map((host) => `${host}.${hostName}`));

const listen = async (server: Server, port: number) => {
  server.listen(port, "127.0.0.1");
  await once(server, "listening");
};

/**
 * Serves the windows' pages on the loopback address, to our own browser alone: it has the session
 * cookie, and only pages of ours may call from within it. Everybody else gets 401 and nothing more.
 */
export const startPageServer = async (options: {
  readonly certificates: Certificates;
  /** A free one is taken unless this is free. */
  readonly port?: number;
  readonly cookie: SessionCookie;
  readonly folder: string;
  readonly contentSecurityPolicy: string;
  /** What is no file, by its path. */
  readonly requests: Readonly<Record<string, PageRequestHandler>>;
  readonly upgrades: Readonly<Record<string, UpgradeHandler>>;
}): Promise<PageServer> => {
  const {
    certificates,
    port = 0,
    cookie,
    folder,
    contentSecurityPolicy,
    requests,
    upgrades,
  } = options;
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

  let further: FurtherRequests | undefined;
  /** By the names of their hosts. */
  const lonePages = new Map<string, () => Promise<LonePage>>();

  const server = createSecureServer({
    ...certificates.own,
    SNICallback: (name, give) => {
      if (streamNames.has(name) || lonePages.has(name) || further?.isKnownHost(name)) {
        certificates.getForHost(name).then((context) => give(null, context), give);
      } else {
        give(null);
      }
    },
    allowHTTP1: true,
    noDelay: true,
    // Unless told otherwise, a browser asks a host for a hundred things at a time.
    settings: { maxConcurrentStreams: 100_000 },
  });
  await listen(server, port).catch(() => listen(server, 0));

  const origin = `https://${hostName}:${(server.address() as AddressInfo).port}`;

  const { host: ownHost } = new URL(origin);

  const isOurs = ({ headers }: Http2ServerRequest) =>
    hasCookie(headers.cookie, cookie) &&
    (headers.origin === undefined || headers.origin === origin);

  const findFurther = ({ headers, url }: Http2ServerRequest) =>
    (headers[":authority"] ?? headers.host) !== ownHost || (further && url.startsWith(further.path))
      ? (further ?? refuseAll)
      : undefined;

  /** Scripts say so, as does the browser for whatever a page shows or runs. */
  const isFromScript = (request: Http2ServerRequest) => {
    const { origin: from, "sec-fetch-dest": use, "sec-fetch-site": site } = request.headers;

    return (
      isOurs(request) &&
      (use === "empty" || use === "websocket") &&
      (from === origin || site === "same-origin")
    );
  };

  const answerAlone = async (
    getPage: () => Promise<LonePage>,
    request: Http2ServerRequest,
    response: Http2ServerResponse,
  ) => {
    if (request.url !== "/") {
      response.writeHead(404).end();
      return;
    }

    const page = await getPage();
    response
      .writeHead(200, {
        "Content-Type": "text/html; charset=utf-8",
        "Content-Security-Policy": `frame-ancestors ${origin}; ${page.contentSecurityPolicy}`,
        "Cache-Control": "no-store",
        // Scripts of this host and of ours never share a process.
        "Origin-Agent-Cluster": "?1",
      })
      .end(page.html);
  };

  // A caller that holds on to its connection does not keep the application from ending.
  server.on("connection", (socket: Socket) => socket.unref());

  server.on("request", (request, response) => {
    const [host = ""] = (request.headers[":authority"] ?? request.headers.host ?? "").split(":");
    const getLonePage = lonePages.get(host);

    if (getLonePage) {
      answerAlone(getLonePage, request, response).catch(() => response.destroy());
      return;
    }

    const answering = findFurther(request);

    if (answering) {
      answering.answer(request, response, isFromScript(request));
      return;
    }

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
    const answering = findFurther(request);

    if (answering) {
      answering.connect(request, socket, head, isFromScript(request));
      return;
    }

    const handler = upgrades[request.url];

    // A page says with every upgrade where it comes from.
    if (handler && isOurs(request) && request.headers.origin === origin) {
      handler(request, socket, head);
    } else {
      refuseUpgrade(socket);
    }
  });

  return {
    origin,
    serveFurther: (given) => {
      further = given;
    },
    serveAlone: (name, getPage) => {
      const address = origin.replace("//", `//${name}.`);
      lonePages.set(new URL(address).hostname, getPage);

      return address;
    },
    close: () => server.close(),
    unref: () => server.unref(),
  };
};
