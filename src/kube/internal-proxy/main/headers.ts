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

export const isPassedOn = (name: string): boolean =>
  !name.startsWith(":") && !notPassedOn.has(name.toLowerCase());

export const selectPassedOn = (headers: IncomingHttpHeaders): OutgoingHttpHeaders =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => isPassedOn(name)));
