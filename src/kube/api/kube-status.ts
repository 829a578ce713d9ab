import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import type { KubeStatusData } from "./documents.ts";

/** Of a refused patch, a cluster tells all of the object that it would have made. */
const wholeObject = /(?: *"" is invalid: )?patch: Invalid value: "[^"\\]*(?:\\.[^"\\]*)*": /g;

/** Kubectl also tells the patch itself, and what it was for. */
const wholePatch = /error when applying patch:\n.*\nto:\n[\s\S]*?\nfor: "[^"]*": /g;

/** What a cluster or kubectl says of a failure, without the objects that it quotes: they may be secrets. */
export const withoutQuotedObjects = (message: string): string =>
  message.replace(wholePatch, "").replace(wholeObject, "");

const anotherIsMeant =
  /UID in (?:the )?precondition|metadata\.uid: Invalid value: .*: field is immutable/;

/** Told when an object is gone that was to be changed, and another has got its name. */
export const nameIsTaken = "It was deleted meanwhile, and another has got its name.";

/** What an API server says of a failure, for who did not write the request. */
export const toReadableMessage = (message: string): string =>
  anotherIsMeant.test(message) ? nameIsTaken : withoutQuotedObjects(message);

/** The failure that an API server tells of in a Status. */
export class KubeStatus extends Error {
  override readonly name = "KubeStatus";
  readonly kind = "Status";
  readonly apiVersion: string;
  /** The status of HTTP: 410 for a version of the resource that the server no longer has. */
  readonly code: number;
  readonly reason: string;
  readonly status: string;

  constructor({ apiVersion, code, message = "", reason = "", status = "" }: KubeStatusData) {
    super(toReadableMessage(message));
    this.apiVersion = apiVersion;
    this.code = code;
    this.reason = reason;
    this.status = status;
  }
}

/**
 * The status of HTTP that a failure came with, whichever way it was told: 404 for an object that is not
 * there. Nothing when there was no answer.
 */
export const getErrorStatus = (error: unknown): number | undefined => {
  if (!isObject(error)) {
    return undefined;
  }

  const { status, code, error: told, cause } = error as Readonly<Record<string, unknown>>;

  for (const candidate of [status, code]) {
    if (typeof candidate === "number" && candidate >= 100 && candidate < 600) {
      return candidate;
    }
  }

  return getErrorStatus(told) ?? getErrorStatus(cause);
};

/**
 * The token that a server gives in the place of one that has expired. It leads to the rest of the list as that is by
 * now, and not as it was at the first page.
 */
export const getTokenForRest = (error: unknown): string | undefined => {
  if (!isObject(error)) {
    return undefined;
  }

  const { metadata, error: told, cause } = error as Readonly<Record<string, unknown>>;

  return isObject(metadata) && hasStringProperty(metadata, "continue")
    ? metadata.continue
    : (getTokenForRest(told) ?? getTokenForRest(cause));
};

/** Tells of a failure as an API server does, for those of ours that stand before one. */
export const describeFailure = (code: number, message: string): string =>
  JSON.stringify({
    kind: "Status",
    apiVersion: "v1",
    metadata: {},
    status: "Failure",
    message,
    reason: reasons[code] ?? "ServiceUnavailable",
    code,
  });

const reasons: Readonly<Record<number, string>> = { 401: "Unauthorized", 404: "NotFound" };
