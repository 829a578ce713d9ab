import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getLocalFunction, getSharedFunction } from "#core/shared-functions/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";

/** An answer that went well. Its body can be read once, and a body that breaks off is a failure. */
export type FetchResponse = Pick<Response, "status" | "statusText" | "headers" | "ok"> & {
  /**
   * The body in pieces, as they arrive. How it ended is what the generator returns:
   *
   *     const outcome = yield* response.stream();
   */
  readonly stream: () => AsyncGenerator<Uint8Array, Result<undefined>>;
  readonly text: () => Promise<Result<string>>;
  readonly json: () => Promise<Result<unknown>>;
  readonly arrayBuffer: () => Promise<Result<ArrayBuffer>>;
};

/** The options of `fetch`: those of the platform, and some of our own. */
export type FetchInit = RequestInit & {
  /** An agent of Node's HTTP clients, by which main connects, or just its options, as windows have them. */
  readonly agent?: object;
};

/**
 * Makes an HTTP request, and never throws. The error is a `StatusCodeError` when the server answers that
 * it failed. In windows main makes the request, so that every server can be reached.
 */
export const fetchInjectionToken =
  getServiceInjectionToken<(address: string, init?: FetchInit) => Promise<Result<FetchResponse>>>(
    "fetch",
  );

/** The same as the platform does it: it throws, and leaves the status to the caller. */
export const legacyFetchInjectable =
  getLocalFunction<(address: string, init?: FetchInit) => Promise<Response>>("legacy-fetch");

/** Gives a text, a web page as Markdown of what there is to read on it. Throws when it fails. */
export const fetchTextOrHtmlAsMarkdownInjectionToken = getServiceInjectionToken<
  (address: string, init?: RequestInit) => Promise<string>
>("fetch-text-or-html-as-markdown");

/** The main content of a page, without what surrounds it. Empty when there is none. */
export const htmlToMarkdownInjectable =
  getSharedFunction<(html: string) => Promise<string>>("html-to-markdown");

/** Headers from several sources. Later ones win: `createHeaders(defaults, init.headers)` */
export const createNodeFetchHeadersInjectionToken = getServiceInjectionToken<
  (...sources: readonly RequestInit["headers"][]) => Headers
>("create-node-fetch-headers");

type FailedAnswer = {
  readonly method: string;
  /** The address that was asked. */
  readonly pathname: string;
  readonly status: number;
  readonly statusText: string;
  /** Missing when it could not be read. */
  readonly body: string | undefined;
  /** Where the answer leads, when the request was not to follow. */
  readonly location?: string | undefined;
};

/** The server answered with a status that tells of a failure. */
export class StatusCodeError extends Error {
  override readonly name = "StatusCodeError";
  declare readonly method: string;
  declare readonly pathname: string;
  declare readonly status: number;
  declare readonly statusText: string;
  declare readonly body: string | undefined;
  declare readonly location: string | undefined;

  constructor(answer: FailedAnswer) {
    super(messageOf(answer));
    Object.assign(this, answer);
  }
}

/** Kubernetes and others tell in the body what went wrong. */
const messageOf = ({ method, pathname, status, statusText, body = "" }: FailedAnswer) => {
  const told = unwrapResultOrUndefined(json.parse(body));

  if (!isObject(told) || !hasStringProperty(told, "message")) {
    return `Failed to ${method} "${pathname}": ${statusText} (${status})`;
  }

  return `${hasStringProperty(told, "reason") ? `(${told.reason})` : ""} ${told.message}`;
};

/** Whether a host lies in the user's own network, or is his machine. */
export const isPrivateHostInjectable =
  getSharedFunction<(host: string) => Promise<boolean>>("is-private-host");
