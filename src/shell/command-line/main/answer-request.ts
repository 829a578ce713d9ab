/*
 * Answers HTTP requests in JSON from a list of routes. `findAnswer` picks the status and body, and
 * `answerRequest` alone writes to the response, so there is one place where an answer is sent.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import type { CliRoute } from "./contracts.ts";

type Answer = { readonly statusCode: number; readonly body: object };

const findAnswer = async (
  request: IncomingMessage,
  routes: readonly CliRoute[],
  signal: AbortSignal,
): Promise<Answer> => {
  // The whole URL is compared, so a query such as "?a=1" keeps a route from matching.
  const route = routes.find(
    ({ method, path }) => method === request.method && path === request.url,
  );

  if (!route) {
    return { statusCode: 404, body: { message: "Not Found" } };
  }

  // An empty body is read as JSON null, so requests without one don't end in status 400.
  const payload = json.parse((await text(request)) || "null");

  if (!payload.isOk) {
    return { statusCode: 400, body: { message: formatUnknownError(payload.error) } };
  }

  let statusCode = 200;
  // A handler may return `response(body).code(201)`: that notes the status and gives back the
  // body, so its result is the body either way.
  const response = (body: object) => ({
    code: (given: number) => {
      statusCode = given;

      return body;
    },
  });
  const body = await route.handler({ payload: payload.value }, { response, signal });

  return { statusCode, body };
};

/** Answers as the route for the request says, or why there is no such answer. */
export const answerRequest = async (
  request: IncomingMessage,
  response: ServerResponse,
  routes: readonly CliRoute[],
  logError: (message: string, error: unknown) => void,
): Promise<void> => {
  const leaving = new AbortController();
  // Lets a handler stop its work when the connection closes before the answer is sent.
  response.once("close", () => leaving.abort());
  // Whatever reading the body or the handler throws is logged, and the client gets only a general
  // message.
  const { statusCode, body } = await findAnswer(request, routes, leaving.signal).catch(
    (error: unknown): Answer => {
      logError(`[CLI]: ${request.method} ${request.url} failed`, error);

      return { statusCode: 500, body: { message: "Internal Server Error" } };
    },
  );

  response.writeHead(statusCode, { "content-type": "application/json" }).end(JSON.stringify(body));
};
