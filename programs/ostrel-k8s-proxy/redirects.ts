import type { IncomingMessage } from "node:http";
import type { Access } from "./access.ts";

/** There the API server only hands on what a program in the cluster answers, which may be anybody's. */
const isOfProgram = (path: string) => /\/proxy(?:[/?]|$)/.test(path);

/** Where the API server itself sends who reads, if it does. */
export const findNext = (
  { method }: IncomingMessage,
  access: Access,
  path: string,
  { statusCode = 0, headers: { location } }: IncomingMessage,
): { readonly access: Access; readonly path: string } | undefined => {
  const isRedirect = [301, 302, 303, 307, 308].includes(statusCode);

  if (!isRedirect || !location || method !== "GET" || isOfProgram(path)) {
    return undefined;
  }

  const { server } = access;
  const next = URL.parse(location, server.origin + server.pathname.replace(/\/$/, "") + path);

  return next && /^https?:$/.test(next.protocol)
    ? { access: access.follow(next.origin), path: next.pathname + next.search }
    : undefined;
};
