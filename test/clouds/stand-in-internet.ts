/*
 * Starts two servers on the loopback address: an HTTPS server whose certificate names the given
 * hosts, and a plain HTTP proxy in front of it. A CONNECT for a given host is piped to the HTTPS
 * server, which decrypts the request and hands it to that host's function. Any other CONNECT ends
 * with a 502. Both servers write to the same list of requests, so a test sees what was asked of
 * its hosts and what was tried elsewhere.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { createServer as createSecureServer } from "node:https";
import { type AddressInfo, connect } from "node:net";
import { text } from "node:stream/consumers";
import { generate } from "selfsigned";
import { answerInTrouble, type Trouble } from "./troubles.ts";

export type AskedForByHost = {
  readonly method: string;
  readonly url: URL;
  readonly body: string;
  readonly headers: IncomingMessage["headers"];
};

/**
 * What is left out becomes status 200, an empty body and a JSON content type. A string is sent as
 * it is, anything else as JSON.
 */
export type AnswerOfHost = {
  readonly status?: number;
  readonly body?: unknown;
  readonly headers?: Readonly<Record<string, string>>;
};

/**
 * A proxy behind which stand-ins answer in the place of the named hosts, with a certificate that nobody knows but
 * who is told. All others are out of reach.
 */
export const startStandInInternet = async (
  hosts: Readonly<
    Record<string, (request: AskedForByHost) => AnswerOfHost | Promise<AnswerOfHost>>
  >,
) => {
  const requests: string[] = [];
  /** What keeps hosts from answering. */
  const troubles = new Map<string, Trouble>();
  const { private: key, cert: certificate } = await generate(
    [{ name: "commonName", value: "cloud" }],
    {
      algorithm: "sha256",
      extensions: [
        { name: "basicConstraints", cA: true },
        {
          name: "subjectAltName",
          altNames: Object.keys(hosts).map((value) => ({ type: 2 as const, value })),
        },
      ],
    },
  );

  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    // The request line inside the tunnel holds just a path, so the host comes from its header.
    // `GET /a?b=1` for `x.example` is recorded as `GET x.example/a`, without the query.
    const url = new URL(request.url ?? "/", `https://${request.headers.host}`);
    const { method = "GET", headers } = request;
    requests.push(`${method} ${url.host}${url.pathname}`);
    const handle = hosts[url.hostname];

    try {
      const {
        status = 200,
        body = "",
        headers: answered = {},
      } = (await handle?.({ method, url, headers, body: await text(request) })) ?? { status: 502 };
      const answerText = typeof body === "string" ? body : JSON.stringify(body);
      // Looked up after the host's function has run, so what that function changed stays changed
      // even if the caller gets no proper answer.
      const trouble = troubles.get(url.hostname);

      if (trouble) {
        answerInTrouble(response, trouble, answerText);
      } else {
        response
          .writeHead(status, { "content-type": "application/json", ...answered })
          .end(answerText);
      }
    } catch (error) {
      response.writeHead(500).end(String(error));
    }
  };

  const secure = createSecureServer({ key, cert: certificate }, answer);
  await once(secure.listen(0, "127.0.0.1"), "listening");
  const { port } = secure.address() as AddressInfo;
  const proxy = createServer((_request, response) => response.writeHead(502).end());

  proxy.on("connect", ({ url = "" }, client) => {
    // The port is dropped: `x.example:443` gives `x.example`.
    const [host = ""] = url.split(":");

    // An own property is asked for, so that inherited names such as `constructor` don't count as
    // hosts.
    if (!Object.hasOwn(hosts, host)) {
      requests.push(`CONNECT ${url}`);
      client.end("HTTP/1.1 502 Bad Gateway\r\n\r\n");

      return;
    }

    const server = connect(port, "127.0.0.1", () => {
      // Sent once the inner connection stands, since the client starts its TLS handshake upon it.
      client.write("HTTP/1.1 200 OK\r\n\r\n");
      client.pipe(server).pipe(client);
    });
    server.on("error", () => client.destroy());
    client.on("error", () => server.destroy());
  });
  await once(proxy.listen(0, "127.0.0.1"), "listening");

  return {
    /** Of the proxy. */
    address: `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`,
    certificate,
    requests,
    setTroubleOf: (host: string, trouble: Trouble | undefined) =>
      trouble ? troubles.set(host, trouble) : troubles.delete(host),
    stop: async () => {
      proxy.close();
      proxy.closeAllConnections();
      secure.close();
      secure.closeAllConnections();
    },
  };
};
