import type { IncomingHttpHeaders, OutgoingHttpHeaders } from "node:http";

/** These are about one connection, or tell who asks us and from where. */
const notPassedOn = new Set([
  "authorization",
  "connection",
  "cookie",
  "host",
  "http2-settings",
  "keep-alive",
  "origin",
  "proxy-authorization",
  "proxy-connection",
  "referer",
  "upgrade",
]);

const isPassedOn = (name: string): boolean =>
  !name.startsWith(":") && !notPassedOn.has(name.toLowerCase());

/**
 * What a cluster's answer may tell our pages and programs. Each service of a cluster can answer there, and other
 * headers would act on the pages themselves: take their cookies, or empty what the browser keeps for them.
 */
const answered = [
  "audit-id",
  "cache-control",
  "content-disposition",
  "content-encoding",
  "content-length",
  "content-range",
  "content-type",
  "date",
  "etag",
  "last-modified",
  "retry-after",
  "vary",
  "warning",
];

export const selectAnswered = (headers: IncomingHttpHeaders): OutgoingHttpHeaders =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => answered.includes(name)));

/** Where a browser asks, an API server indents its answers, to twice the bytes. So we ask under our own name. */
const isNameOfBrowser = (name: string, value: unknown) =>
  name.toLowerCase() === "user-agent" && String(value).startsWith("Mozilla");

/** The headers that the cluster gets of a request. `userAgent` is our own name. */
export const selectPassedOn = <Value>(
  headers: readonly (readonly [name: string, value: Value])[],
  userAgent: string,
): readonly (readonly [name: string, value: Value | string])[] =>
  headers
    .filter(([name]) => isPassedOn(name))
    .map(([name, value]) => [name, isNameOfBrowser(name, value) ? userAgent : value]);
