import {
  type ClientRequest,
  request as httpRequest,
  type IncomingHttpHeaders,
  type IncomingMessage,
} from "node:http";
import { request as httpsRequest } from "node:https";
import { hasHiddenPath } from "#kube/api/paths.ts";
import type { Access, AccessFinder } from "./access.ts";
import { watchConnection } from "./connections.ts";
import { badRequest, Failure, unauthorized } from "./failures.ts";

/** They are about one connection only, or say who the caller is. */
export const ownHeaders: readonly string[] = [
  "authorization",
  "connection",
  "host",
  "keep-alive",
  "proxy-authorization",
  "proxy-connection",
  "te",
  "trailer",
  "transfer-encoding",
  "upgrade",
];

export const withoutOwn = (headers: IncomingHttpHeaders): IncomingHttpHeaders =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !ownHeaders.includes(name)));

/** Begins to ask the cluster what we are asked. All that goes there goes through here. */
export const openRequest = (
  { server, agent, headers }: Access,
  { method, headers: given }: IncomingMessage,
  path: string,
  further: Readonly<Record<string, string>> = {},
): ClientRequest => {
  if (hasHiddenPath(path)) {
    throw new Failure(badRequest, new Error(`No object has such a name: ${path}`));
  }

  const begin = server.protocol === "https:" ? httpsRequest : httpRequest;
  const request = begin({
    protocol: server.protocol,
    hostname: server.hostname.replace(/^\[|\]$/g, ""),
    port: server.port,
    path: server.pathname.replace(/\/$/, "") + path,
    ...(method && { method }),
    headers: { ...withoutOwn(given), ...headers, ...further },
    agent,
  });

  watchConnection(request);

  return request;
};

/** Whoever has no credentials hears why there are none. */
const explain = (error: unknown) => {
  throw new Failure(unauthorized, error);
};

/** Asks once more when the cluster no longer takes the credentials and there are newer ones. */
export const askWithFreshCredentials = async <Answer extends { readonly head: IncomingMessage }>(
  finder: AccessFinder,
  ask: (access: Access) => Promise<Answer>,
  mayRepeat: boolean,
): Promise<Answer> => {
  const access = await finder.get().catch(explain);
  const answer = await ask(access);

  if (answer.head.statusCode !== unauthorized || !mayRepeat) {
    return answer;
  }

  const renewed = await finder.renew(access).catch(explain);

  if (renewed === access) {
    return answer;
  }

  answer.head.resume();

  return ask(renewed);
};
