/*
 * Runs a small HTTP server on the local machine that records each request and replies with what
 * the given function returns. Requests enter `requests` before `answer` is called, so even one
 * left without a reply can be looked up there.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";

type Answer = { readonly status?: number; readonly type?: string; readonly body?: string };

export type ServedRequest = Pick<IncomingMessage, "method" | "url" | "headers"> & {
  readonly body: string;
};

/** Stands in for a service on the internet, and keeps what it was asked. Nothing is an answer that never comes. */
export const startWebService = async (
  answer: (request: ServedRequest) => Answer | undefined = () => ({}),
) => {
  const requests: ServedRequest[] = [];

  const server = createServer(async (request, response) => {
    const { method, url, headers } = request;
    const served = { method, url, headers, body: await text(request) };
    requests.push(served);
    const given = answer(served);

    if (given) {
      const { status = 200, type = "application/json", body = "{}" } = given;
      response
        .writeHead(status, { "content-type": type, "access-control-allow-origin": "*" })
        .end(body);
    }
  });
  // Port 0 lets the system choose a free one, which can be read only once the server listens.
  await once(server.listen(0, "127.0.0.1"), "listening");

  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests,
    stop: () => {
      // `close` alone would wait for requests that are still open, such as those never answered.
      server.closeAllConnections();
      server.close();
    },
  };
};
