import { randomUUID } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import type { Resource } from "./kinds.ts";
import type { SentObject } from "./objects.ts";
import type { User } from "./rights.ts";

/** One request for objects or for a part of one. */
export type Call = {
  readonly user: User;
  readonly method: string;
  readonly resource: Resource;
  readonly namespace: string | undefined;
  readonly name: string | undefined;
  readonly subresource: string | undefined;
  readonly parameters: URLSearchParams;
  readonly request: IncomingMessage;
  readonly response: ServerResponse;
  readonly readBody: () => Promise<SentObject>;
};

/**
 * The answers that differ from those of other objects, such as logs and reviews of rights: by the collection and its
 * sub-resource, for example "/pods/log", or "*" and the sub-resource.
 */
export type Specialities = Readonly<Record<string, (call: Call) => void | Promise<void>>>;

export const answer = (
  response: ServerResponse,
  code: number,
  body: object | string,
  type = "application/json",
) => {
  const content = typeof body === "string" ? body : JSON.stringify(body);
  response
    .writeHead(code, {
      "content-type": type,
      "content-length": Buffer.byteLength(content),
      "audit-id": randomUUID(),
      "cache-control": "no-cache, private",
    })
    .end(content);
};
