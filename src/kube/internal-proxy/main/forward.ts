import type { OutgoingHttpHeaders, ServerResponse } from "node:http";
import type { Http2ServerRequest, Http2ServerResponse } from "node:http2";
import { request as openRequest } from "node:https";
import { pipeline } from "node:stream";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { describeFailure } from "#kube/api/kube-status.ts";
import { isOfProgramInCluster } from "#kube/api/paths.ts";
import { isEndless } from "../endless-answers.ts";
import type { KubeAuthProxyServer } from "./contracts.ts";
import { selectAnswered, selectPassedOn } from "./headers.ts";

/** After so long without a byte, an answer no longer comes. */
const longestSilence = 180_000;

/** The same within an answer for a window, which asks once more. The server has all of it before it begins. */
const longestPause = 20_000;

/** Hands a request on to the cluster, and the answer back as it comes. */
export const forward = async ({
  server,
  asker,
  request,
  response,
  path,
  userAgent,
  headers,
}: {
  readonly server: KubeAuthProxyServer;
  readonly asker: "ostrel" | "program";
  readonly request: Http2ServerRequest;
  readonly response: Http2ServerResponse;
  readonly path: string;
  readonly userAgent: string;
  /** What every answer gets besides the cluster's own. */
  readonly headers: OutgoingHttpHeaders;
}): Promise<void> => {
  const leaving = new AbortController();
  response.once("close", () => leaving.abort());

  const fail = (error: unknown) => {
    if (leaving.signal.aborted) {
      return;
    }

    if (response.headersSent) {
      // Without an error, the answer would look as if it had ended.
      response.destroy(error as Error);
      return;
    }

    response
      .writeHead(502, { "content-type": "application/json", ...headers })
      .end(describeFailure(502, formatUnknownError(error)));
  };

  try {
    const isWatch = isEndless(path);
    const isGlance = request.method === "GET" && !isWatch;
    const { port, prefix, agent } = unwrapResult(
      await server.getApiTarget(leaving.signal, { asker, isGlance }),
    );

    const outgoing = openRequest({
      host: "127.0.0.1",
      port,
      path: prefix + path,
      method: request.method,
      headers: Object.fromEntries(selectPassedOn(Object.entries(request.headers), userAgent)),
      agent,
      signal: leaving.signal,
      ...(!isWatch && { timeout: longestSilence }),
    });
    let isHeldUp = () => false;
    const doubt = request.method === "GET" ? "" : ", so it may have been done";
    outgoing.on("timeout", () => {
      if (!isHeldUp()) {
        outgoing.destroy(new Error(`The cluster does not answer${doubt}`));
      }
    });
    outgoing.on("error", fail);
    outgoing.on("response", (answer) => {
      response.writeHead(answer.statusCode ?? 502, {
        ...selectAnswered(answer.headers),
        ...headers,
      });
      // A watch may have nothing to tell for a long time. HTTP/2 does not wait anyway.
      (response as unknown as ServerResponse).flushHeaders();
      pipeline(answer, response, () => {});
      // Who reads it may take his time.
      isHeldUp = () => answer.isPaused();

      if (asker === "ostrel" && !isWatch && !isOfProgramInCluster(path)) {
        outgoing.setTimeout(longestPause);
      }

      if (isWatch) {
        answer.on("data", server.takeSignOfLife);
      }
    });
    request.pipe(outgoing);
  } catch (error) {
    fail(error);
  }
};
