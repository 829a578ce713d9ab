/*
 * Carries an upgraded connection to the cluster over a TLS socket of its own. It asks the server
 * for its target, writes the head of the request by hand, then joins both sockets. Until the
 * handshake is done, a failure is answered with a 502 in plain HTTP text.
 */
import type { Http2ServerRequest } from "node:http2";
import type { Duplex } from "node:stream";
import { connect } from "node:tls";
import { chunk } from "es-toolkit";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { joinConnections } from "#core/utilities/main/join-connections.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { describeFailure } from "#kube/api/kube-status.ts";
import type { KubeAuthProxyServer } from "./contracts.ts";
import { selectPassedOn } from "./headers.ts";

/** Connects who asks for exec, attach or a port forward with the cluster, for as long as both stay. */
export const relay = async ({
  server,
  asker,
  request,
  socket,
  head,
  path,
  userAgent,
}: {
  readonly server: KubeAuthProxyServer;
  readonly asker: "ostrel" | "program";
  readonly request: Http2ServerRequest;
  readonly socket: Duplex;
  /** What has arrived after the request. */
  readonly head: Buffer;
  readonly path: string;
  readonly userAgent: string;
}): Promise<void> => {
  const leaving = new AbortController();
  socket.once("close", () => leaving.abort());
  // Without a listener, an `error` event would be thrown as an uncaught exception.
  socket.on("error", () => {});

  const fail = (error: unknown) => {
    const lines = [
      `HTTP/${request.httpVersion} 502 Connection error`,
      "Content-Type: application/json",
      "Connection: close",
      "",
      describeFailure(502, formatUnknownError(error)),
    ];
    socket.end(lines.join("\r\n"));
  };

  try {
    const { port, prefix, agent } = unwrapResult(
      await server.getApiTarget(leaving.signal, { asker }),
    );
    const outgoing = connect({ host: "127.0.0.1", port, ca: agent.options.ca });
    outgoing.once("error", fail);
    outgoing.once("secureConnect", () => {
      // From here on, a 502 would land amid the cluster's own bytes.
      outgoing.off("error", fail);
      outgoing.setKeepAlive(true).setNoDelay(true);
      outgoing.write(describeRequest(request, prefix + path, userAgent));
      // These bytes were read along with the request, so they go before anything else from the
      // socket.
      outgoing.write(head);
      joinConnections(socket, outgoing);
    });
  } catch (error) {
    fail(error);
  }
};

const describeRequest = (
  { method, rawHeaders, headers: { connection = "", upgrade = "" } }: Http2ServerRequest,
  path: string,
  userAgent: string,
) => {
  // `rawHeaders` is flat: name, value, name, value. `selectPassedOn` drops host, connection and
  // upgrade, so the three written first don't come twice.
  const given = chunk(rawHeaders, 2) as unknown as readonly [string, string][];
  const headers = [
    ["Host", "cluster"],
    ["Connection", connection],
    ["Upgrade", upgrade],
    ...selectPassedOn(given, userAgent),
  ].map((header) => header.join(": "));

  // The two empty items give the blank line that ends the head.
  return [`${method} ${path} HTTP/1.1`, ...headers, "", ""].join("\r\n");
};
