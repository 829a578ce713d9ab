import type { IncomingMessage, ServerResponse } from "node:http";
import { pipeline } from "node:stream";
import type { Access, AccessFinder } from "./access.ts";
import { toFailure } from "./failures.ts";
import { findNext } from "./redirects.ts";
import { askWithFreshCredentials, openRequest, withoutOwn } from "./requests.ts";
import { tell } from "./tell.ts";

/** A body up to this size is kept, to be sent again with newer credentials. */
const longestKeptBody = 4 * 1024 * 1024;

const readBody = async (request: IncomingMessage) => {
  const { "content-length": length, "transfer-encoding": encoding } = request.headers;

  if (encoding || Number(length ?? 0) > longestKeptBody) {
    return request;
  }

  return Buffer.concat(length ? await Array.fromAsync(request as AsyncIterable<Buffer>) : []);
};

const mostRedirects = 10;

/** The cluster has ended a connection just as it was to be used again, and has not read the request. */
const isUnread = (error: unknown) =>
  ["ECONNRESET", "EPIPE"].includes((error as NodeJS.ErrnoException).code ?? "");

/** Hands a request on to the cluster, and its answer back as it comes. */
export const forward = async (
  finder: AccessFinder,
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
): Promise<void> => {
  let access: Access | undefined;

  try {
    const body = await readBody(request);

    const ask = async (
      by: Access,
      at = path,
      redirects = 0,
    ): Promise<{ readonly head: IncomingMessage }> => {
      access = by;
      const { promise, resolve, reject } = Promise.withResolvers<IncomingMessage>();
      const outgoing = openRequest(by, request, at);
      const leave = () => outgoing.destroy();
      response.once("close", leave);
      outgoing.once("close", () => response.off("close", leave));
      outgoing.once("response", resolve);
      outgoing.on("error", reject);

      if (Buffer.isBuffer(body)) {
        outgoing.end(body);
      } else {
        pipeline(body, outgoing, () => {});
      }

      try {
        const head = await promise;
        const next = redirects < mostRedirects && findNext(request, by, at, head);

        if (!next) {
          return { head };
        }

        head.resume();

        return ask(next.access, next.path, redirects + 1);
      } catch (error) {
        const mayRepeat = request.method === "GET" && outgoing.reusedSocket && isUnread(error);

        if (mayRepeat && !response.destroyed) {
          return ask(by, at, redirects);
        }

        throw error;
      }
    };

    const { head } = await askWithFreshCredentials(finder, ask, Buffer.isBuffer(body));
    response.writeHead(head.statusCode ?? 502, head.statusMessage, withoutOwn(head.headers));
    // A watch may have nothing to tell for a long time.
    response.flushHeaders();
    // An answer that breaks off must not look as if it had ended.
    pipeline(head, response, () => {});
  } catch (error) {
    if (!response.destroyed) {
      const failure = toFailure(error, access);
      tell(failure.message);
      response
        .writeHead(failure.code, { "content-type": "application/json" })
        .end(failure.describe());
    }
  }
};
