/*
 * Turns a redirect that answers a GET into the access and path to ask next, and gives undefined
 * where there is nothing to follow.
 */
import type { IncomingMessage } from "node:http";
import { isOfProgramInCluster } from "#kube/api/paths.ts";
import type { Access } from "./access.ts";

/** Where the API server itself sends who reads, if it does. */
export const findNext = (
  { method }: IncomingMessage,
  access: Access,
  path: string,
  { statusCode = 0, headers: { location } }: IncomingMessage,
): { readonly access: Access; readonly path: string } | undefined => {
  const isRedirect = [301, 302, 303, 307, 308].includes(statusCode);

  if (!isRedirect || !location || method !== "GET" || isOfProgramInCluster(path)) {
    return undefined;
  }

  const { server } = access;
  // A relative location counts from the path just asked: with server path /k8s/ and path /api/a,
  // the location "b" gives /k8s/api/b. An unreadable one gives null, not an exception.
  const next = URL.parse(location, server.origin + server.pathname.replace(/\/$/, "") + path);

  return next && /^https?:$/.test(next.protocol)
    ? { access: access.follow(next.origin), path: next.pathname + next.search }
    : undefined;
};
