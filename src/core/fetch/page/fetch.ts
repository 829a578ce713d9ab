import { pick } from "es-toolkit";
import { implement } from "#core/shared-functions/contracts.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { type FetchInit, legacyFetchInjectable } from "../contracts.ts";
import {
  type RequestInMain,
  type ResponseHead,
  requestInMainInjectable,
} from "../request-in-main.ts";

/** The page's own requests only reach servers that allow them, and know nothing of proxies. */
export const legacyFetchInWindowInjectable = implement(legacyFetchInjectable, (di) => {
  const requestInMain = di.inject(requestInMainInjectable);

  return async (address, init = {}) => {
    const cancelling = new AbortController();
    const signal = AbortSignal.any([cancelling.signal, init.signal].filter(isDefined));
    signal.throwIfAborted();

    const request = await toRequest(address, init);
    const reading = requestInMain(request, signal)[Symbol.asyncIterator]();

    /** The reading just ends when it is aborted, which must not pass for the end of the body. */
    const next = async () => {
      const { value, done } = await reading.next();
      signal.throwIfAborted();

      return done ? undefined : value;
    };

    const head = (await next()) as ResponseHead;
    // Made for every answer: it reads on by itself, and so ends the reading where there is no body.
    const body = new ReadableStream({
      pull: async (controller) => {
        const piece = await next();

        if (piece) {
          controller.enqueue(piece);
        } else {
          controller.close();
        }
      },
      // The reading's own end would wait for the next piece, which may never come.
      cancel: () => cancelling.abort(),
    });

    return new Response(statusesWithoutBody.includes(head.status) ? null : body, head);
  };
});

const statusesWithoutBody = [204, 205, 304];

const toRequest = async (address: string, init: FetchInit): Promise<RequestInMain> => {
  // It knows the type of a body, and turns any kind into bytes.
  const sent = new Response(init.body);
  const headers = new Headers(init.headers);
  const type = headers.get("content-type") ?? sent.headers.get("content-type");

  if (type) {
    headers.set("content-type", type);
  }

  return {
    address,
    method: init.method,
    redirect: init.redirect,
    headers: Object.fromEntries(headers),
    body: init.body ? new Uint8Array(await sent.arrayBuffer()) : undefined,
    agent: init.agent && pick(init.agent as { readonly options?: object }, ["options"]),
  };
};
