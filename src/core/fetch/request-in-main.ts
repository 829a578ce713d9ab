import { getSharedStream } from "#core/shared-functions/contracts.ts";

export type RequestInMain = {
  readonly address: string;
  readonly method: string | undefined;
  readonly headers: Readonly<Record<string, string>>;
  readonly redirect: "error" | "follow" | "manual" | undefined;
  readonly body: Uint8Array<ArrayBuffer> | undefined;
  readonly agent: object | undefined;
};

export type ResponseHead = {
  readonly status: number;
  readonly statusText: string;
  readonly headers: Readonly<Record<string, string>>;
};

/** Makes a request in main, which pages can't make themselves: the head of the response, then its body. */
export const requestInMainInjectable =
  getSharedStream<
    (
      request: RequestInMain,
      signal: AbortSignal,
    ) => AsyncIterable<ResponseHead | Uint8Array<ArrayBuffer>>
  >("request-in-main");
