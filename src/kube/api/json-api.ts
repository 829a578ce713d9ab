import type { Logger } from "#core/logging/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import { type Convert, fromExactNumber, json } from "#core/utilities/parsers/json.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResult, unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { getWordsOfPage } from "#core/utilities/texts/words-of-page.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, hasTypedProperty } from "#core/utilities/values/guards.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

import type { OnPiece } from "./read-answer.ts";

/** The part of an answer that a client of a JSON API reads. */
export type JsonApiResponse = Pick<Response, "ok" | "status" | "statusText" | "headers"> & {
  readonly text: (onPiece?: OnPiece) => Promise<Result<string>>;
};

export type JsonApiDependencies = {
  /** It may leave the status to the client, or answer a failing one with an error of its own. */
  readonly fetch: (address: string, init?: RequestInit) => Promise<Result<JsonApiResponse>>;
  readonly legacyFetch: (address: string, init?: RequestInit) => Promise<Response>;
  readonly createNodeFetchHeaders: (
    ...sources: readonly RequestInit["headers"][]
  ) => MaybePromise<Headers>;
  readonly logger: Pick<Logger, "debug">;
};

export type JsonApiConfiguration = {
  /** "https://127.0.0.1:41234" */
  readonly serverAddress: string;
  /** Comes between the address and every path. */
  readonly apiBase?: string;
  /** Logs every request. */
  readonly debug?: boolean;
  /** What every request gets besides, such as a token that changes. */
  readonly getRequestOptions?: () => Promise<RequestInit>;
};

/** The last value of a name is sent. */
export type QueryPairs = Iterable<readonly [name: string, value: unknown]>;

/** A list stands for its name being given several times. */
export type QueryRecord = Readonly<Record<string, unknown>>;

export type JsonApiRequest = {
  readonly path: string;
  readonly query?: QueryPairs | undefined;
  readonly init?: RequestInit | undefined;
  /** Is sent as JSON. */
  readonly data?: unknown;
  readonly onPiece?: OnPiece | undefined;
  /** Converts each value of the answer. */
  readonly reviver?: Convert | undefined;
};

/** A failure that the server told of. */
export class JsonApiErrorParsed extends Error {
  override readonly name = "JsonApiErrorParsed";
  readonly error: unknown;
  readonly messages: readonly string[];
  /** The status of HTTP. */
  readonly code: number | undefined;
  /** Set by who has shown the error to the user. */
  isUsedForNotification = false;

  constructor(error: unknown, messages: readonly string[], code?: number) {
    super(messages.join("\n"));
    this.error = error;
    this.messages = messages;
    this.code = code;
  }

  get isAborted(): boolean {
    return isObject(this.error) && "code" in this.error && this.error.code === abortCode;
  }

  getError(): unknown {
    return this.error;
  }

  override toString(): string {
    return this.message;
  }
}

/** They test letter by letter whether an object still has what a patch names, so it is to be written as they do. */
const likeServersOfKubernetes = (text: string) =>
  text.replace(
    /[<>&\u2028\u2029]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, "0")}`,
  );

/** That of the platform's own aborted requests. */
const abortCode = 20;

type Events = { readonly failure: [error: JsonApiErrorParsed, response: JsonApiResponse] };

/** Speaks JSON with one server. Verbs that end in V2 give a Result, the others throw. */
export class JsonApi {
  readonly onError = createTypedEventEmitter<Events>();
  readonly #dependencies: JsonApiDependencies;
  readonly #configuration: JsonApiConfiguration;
  readonly #requestInit: RequestInit;

  constructor(
    dependencies: JsonApiDependencies,
    configuration: JsonApiConfiguration,
    requestInit: RequestInit = {},
  ) {
    this.#dependencies = dependencies;
    this.#configuration = configuration;
    this.#requestInit = requestInit;
  }

  getRequestUrl(path: string, query: QueryPairs = []): URL {
    const { serverAddress, apiBase = "" } = this.#configuration;
    const url = new URL(`${serverAddress}${apiBase}${path}`);

    for (const [name, value] of query) {
      if (value !== undefined) {
        url.searchParams.set(name, String(value));
      }
    }

    return url;
  }

  async getRequestInitFrom(init: RequestInit = {}): Promise<RequestInit> {
    const options = (await this.#configuration.getRequestOptions?.()) ?? {};
    const headers = await this.#dependencies.createNodeFetchHeaders(
      { "content-type": "application/json" },
      options.headers,
      this.#requestInit.headers,
      init.headers,
    );

    return { method: "get", ...this.#requestInit, ...options, ...init, headers };
  }

  async fetch({ path, query, init, data }: JsonApiRequest) {
    const url = this.getRequestUrl(path, query);
    const reqInit = await this.getRequestInitFrom(init);

    if (data !== undefined && !reqInit.body) {
      const body = json.stringify(data, { replacer: fromExactNumber });

      if (!body.isOk) {
        return body;
      }

      reqInit.body = likeServersOfKubernetes(body.value);
    }

    const method = (reqInit.method ?? "get").toUpperCase();
    const response = await this.#dependencies.fetch(url.href, { ...reqInit, method });

    return result.map(response, ({ ok, status, statusText, headers, text }) => ({
      ok,
      status,
      statusText,
      headers,
      text,
      url,
      method,
      reqInit,
    }));
  }

  /** Gives the text of the answer. An answer that tells of a failure becomes an error in its own words. */
  async fetchText(request: JsonApiRequest): Promise<Result<string>> {
    const fetched = await this.fetch(request);

    if (!fetched.isOk) {
      return fetched;
    }

    const response = fetched.value;
    const text = await response.text(request.onPiece);

    if (!text.isOk) {
      return text;
    }

    if (response.status >= 200 && response.status < 300) {
      this.writeLog({ ...response, text: text.value });

      return text;
    }

    const body = unwrapResultOr(json.parse(text.value || "{}"), text.value);
    const messages = this.parseError(body, response.statusText);
    const error = new JsonApiErrorParsed(body, messages, response.status);
    this.writeLog({ ...response, error: body });
    this.onError.emit("failure", error, response);

    return result.error(error);
  }

  async fetchParsed(request: JsonApiRequest): Promise<Result<unknown>> {
    const text = await this.fetchText(request);

    return text.isOk ? json.parse(text.value || "{}", { reviver: request.reviver }) : text;
  }

  getV2(request: JsonApiRequest) {
    return this.#fetchBy("get", request);
  }

  postV2(request: JsonApiRequest) {
    return this.#fetchBy("post", request);
  }

  putV2(request: JsonApiRequest) {
    return this.#fetchBy("put", request);
  }

  patchV2(request: JsonApiRequest) {
    return this.#fetchBy("patch", request);
  }

  delV2(request: JsonApiRequest) {
    return this.#fetchBy("delete", request);
  }

  get(path: string, params?: { readonly query?: QueryRecord }, init?: RequestInit) {
    return this.#fetchOrThrow("get", path, params, init);
  }

  post(path: string, params?: ParametersWithData, init?: RequestInit) {
    return this.#fetchOrThrow("post", path, params, init);
  }

  put(path: string, params?: ParametersWithData, init?: RequestInit) {
    return this.#fetchOrThrow("put", path, params, init);
  }

  patch(path: string, params?: ParametersWithData, init?: RequestInit) {
    return this.#fetchOrThrow("patch", path, params, init);
  }

  del(path: string, params?: { readonly query?: QueryRecord }, init?: RequestInit) {
    return this.#fetchOrThrow("delete", path, params, init);
  }

  /** The answer as it comes, whatever its status: for what is read piece by piece. */
  async getResponse(
    path: string,
    { query = {} }: { readonly query?: QueryRecord } = {},
    init?: RequestInit,
  ): Promise<Response> {
    return this.#dependencies.legacyFetch(
      this.getRequestUrl(path, toPairs(query)).href,
      await this.getRequestInitFrom(init),
    );
  }

  /** The messages in the body of a failed answer. */
  parseError(body: unknown, statusText: string): readonly string[] {
    if (typeof body === "string") {
      // Of a gateway that stands before the server.
      return [getWordsOfPage(body) || statusText];
    }

    if (!isObject(body)) {
      return [];
    }

    if (hasTypedProperty(body, "errors", Array.isArray)) {
      return body.errors.map((error) => String(error?.title));
    }

    return [hasStringProperty(body, "message") ? body.message : statusText || "Error!"];
  }

  writeLog({ url, method, reqInit, ...record }: LogRecord): void {
    if (!this.#configuration.debug) {
      return;
    }

    const { signal, headers, body, ...init } = reqInit;
    const shownHeaders = Object.fromEntries(new Headers(headers));
    delete shownHeaders.authorization;
    const { error, text, status } = record;
    const bodies = isAboutSecrets(url) ? {} : { error, text, body };

    this.#dependencies.logger.debug(`[JSON-API] request ${method} ${url.href}`, {
      status,
      ...bodies,
      reqInit: { ...init, headers: shownHeaders },
    });
  }

  #fetchBy(method: string, request: JsonApiRequest) {
    return this.fetchParsed({ ...request, init: { ...request.init, method } });
  }

  async #fetchOrThrow(
    method: string,
    path: string,
    { query = {}, data }: ParametersWithData = {},
    init?: RequestInit,
  ): Promise<unknown> {
    return unwrapResult(await this.#fetchBy(method, { path, query: toPairs(query), data, init }));
  }
}

type ParametersWithData = { readonly query?: QueryRecord; readonly data?: unknown };

type LogRecord = {
  readonly url: URL;
  readonly method: string;
  readonly reqInit: RequestInit;
  readonly status?: number;
  readonly error?: unknown;
  readonly text?: unknown;
};

/** What is asked of these paths, and what they answer, never gets into a log. */
const isAboutSecrets = ({ pathname }: URL) => /\/(?:secrets|token)(?:\/|$)/.test(pathname);

const toPairs = (query: QueryRecord): QueryPairs =>
  Object.entries(query).flatMap(([name, value]) =>
    Array.isArray(value) ? value.map((each) => [name, each] as const) : [[name, value] as const],
  );
