import type { HTTPClient, HTTPClientRequest } from "@segment/analytics-node";
import { make } from "#core/container/injectable.ts";
import {
  type FetchInit,
  type FetchResponse,
  fetchInjectionToken,
  StatusCodeError,
} from "#core/fetch/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";

/** Lets the analytics client reach its service as all else of the application does. */
export class OstrelSegmentClient implements HTTPClient {
  readonly #fetch: (address: string, init: FetchInit) => Promise<Result<FetchResponse>>;
  readonly #agent: object;

  constructor({
    fetch,
    agent,
  }: {
    readonly fetch: (address: string, init: FetchInit) => Promise<Result<FetchResponse>>;
    readonly agent: object;
  }) {
    this.#fetch = fetch;
    this.#agent = agent;
  }

  async makeRequest({ url, method, headers, body, httpRequestTimeout }: HTTPClientRequest) {
    const answer = await this.#fetch(url, {
      method,
      headers,
      body,
      agent: this.#agent,
      signal: AbortSignal.timeout(httpRequestTimeout),
    });

    if (answer.isOk) {
      const { status, statusText, headers: answeredHeaders, text } = answer.value;

      return {
        status,
        statusText,
        headers: answeredHeaders,
        text: async () => unwrapResult(await text()),
      };
    }

    // To the client any other failure is one of the service, which it tries again.
    return answer.error instanceof StatusCodeError
      ? answer.error
      : { status: 500, statusText: formatUnknownError(answer.error) };
  }
}

export const getOstrelSegmentClientInjectable = make(
  "get-ostrel-segment-client",
  (di) => () =>
    new OstrelSegmentClient({
      fetch: di.inject(fetchInjectionToken),
      agent: di.inject(configuredProxyAgentInjectionToken),
    }),
);
