import { getInjectable } from "#core/container/injectable.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import {
  createNodeFetchHeadersInjectionToken,
  type FetchResponse,
  fetchInjectionToken,
  legacyFetchInjectable,
  StatusCodeError,
} from "./contracts.ts";
import { readBeginning } from "./read-beginning.ts";

export const fetchInjectable = getInjectable({
  id: "fetch",
  injectionToken: fetchInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const createHeaders = di.inject(createNodeFetchHeadersInjectionToken);
    const request = di.inject(legacyFetchInjectable);

    return withTryForResult(async (address: string, init: RequestInit = {}) => {
      const method = (init.method ?? "GET").toUpperCase();
      const headers = createHeaders(init.headers);

      if (typeof init.body === "string") {
        headers.set("content-type", typeOfText(headers.get("content-type") ?? "text/plain"));
      }

      if (init.body instanceof URLSearchParams) {
        // The platform gives them theirs, unless there is another.
        headers.delete("content-type");
      }

      const response = await request(address, { ...init, method, headers });
      const { ok, status, statusText } = response;

      if (!ok) {
        const body = unwrapResultOrUndefined(await readBeginning(toFetchResponse(response)));

        throw new StatusCodeError({
          method,
          pathname: address,
          status,
          statusText,
          body,
          location: response.headers.get("location") ?? undefined,
        });
      }

      return toFetchResponse(response);
    });
  },
});

/** Texts are sent as UTF-8, which only types of text can say. */
const typeOfText = (type: string) =>
  type.startsWith("text/") ? `${type.split(";")[0]}; charset=utf-8` : type;

const toFetchResponse = (response: Response): FetchResponse => {
  const { status, statusText, headers, ok } = response;
  const text = withTryForResult(() => response.text());

  return {
    status,
    statusText,
    headers,
    ok,
    stream: async function* () {
      try {
        yield* response.body ?? [];

        return result.ok();
      } catch (error) {
        return result.error(error);
      }
    },
    text,
    json: async () => result.andThen(json.parse)(await text()),
    arrayBuffer: withTryForResult(() => response.arrayBuffer()),
  };
};
