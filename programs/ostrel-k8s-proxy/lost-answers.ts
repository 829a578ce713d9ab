import type { IncomingMessage } from "node:http";
import { setTimeout } from "node:timers/promises";
import { isPlainObject, partition } from "es-toolkit";
import { get, omit } from "es-toolkit/compat";
import { isForTooLargeAnswer, readLimitedText } from "#kube/api/read-answer.ts";
import type { Access } from "./access.ts";
import { Failure } from "./failures.ts";
import { openRequest } from "./requests.ts";

/** The cluster was told what to do, and the line broke before it answered. */
export class LostAnswer extends Failure {
  constructor(cause: unknown) {
    const message = "The connection broke before the cluster answered, so it may have been done";
    super(502, new Error(message, { cause }));
  }
}

type Operation = { readonly op: string; readonly path: string; readonly value?: unknown };

/** Whether an object has all that a change was to bring. What is `null` there is to be missing. */
const holds = (current: unknown, wanted: unknown): boolean => {
  if (isPlainObject(wanted)) {
    return Object.entries(wanted).every(([name, value]) =>
      holds((current as Record<string, unknown> | undefined)?.[name], value),
    );
  }

  return Array.isArray(wanted)
    ? Array.isArray(current) &&
        wanted.length === current.length &&
        wanted.every((item, index) => holds(current[index], item))
    : (current ?? null) === wanted;
};

const toPath = (pointer: string) =>
  pointer
    .split("/")
    .slice(1)
    .map((part) => part.replaceAll("~1", "/").replaceAll("~0", "~"));

const hasChanged = (current: unknown, { op, path, value }: Operation) =>
  op === "test" || holds(get(current, toPath(path)), op === "remove" ? null : value);

/** What the server sets by itself says nothing of the change. */
const withoutServersOwn = ({
  metadata,
  status: _,
  ...object
}: Readonly<Record<string, unknown>>) => {
  const { labels, annotations } = (metadata ?? {}) as Record<string, unknown>;

  return {
    ...object,
    metadata: { ...(labels ? { labels } : {}), ...(annotations ? { annotations } : {}) },
  };
};

const parse = (json: string) => {
  try {
    return JSON.parse(json);
  } catch {
    return undefined;
  }
};

const versionField = "metadata.resourceVersion";
const versionPath = "/metadata/resourceVersion";

type Change = {
  /** The version of the object that it was made for, if it says so. */
  readonly version?: unknown;
  readonly isIn: (current: unknown) => boolean;
};

const readChange = (method: string | undefined, sent: unknown): Change => {
  if (Array.isArray(sent)) {
    const [versions, operations] = partition(
      sent as readonly Operation[],
      ({ path }) => path === versionPath,
    );

    return {
      version: versions[0]?.value,
      isIn: (current) => operations.every((operation) => hasChanged(current, operation)),
    };
  }

  const wanted =
    method === "PUT"
      ? withoutServersOwn(sent as Record<string, unknown>)
      : omit(sent as object, [versionField]);

  return { version: get(sent, versionField), isIn: (current) => holds(current, wanted) };
};

/**
 * Gives nothing where the object can't tell: the server writes many values in another way, and others may have changed
 * it since.
 */
const isDone = (
  method: string | undefined,
  sent: unknown,
  code: number,
  current: unknown,
): boolean | undefined => {
  const uid = get(current, "metadata.uid");

  if (method === "DELETE") {
    const namedUid = get(sent, "preconditions.uid");
    const isGone = code === 404 || Boolean(get(current, "metadata.deletionTimestamp"));

    if (isGone || !uid || !namedUid) {
      return isGone || undefined;
    }

    return uid !== namedUid;
  }

  if (code !== 200 || !sent) {
    return undefined;
  }

  const { version, isIn } = readChange(method, sent);

  if (isIn(current)) {
    return true;
  }

  return version && version === get(current, versionField) ? false : undefined;
};

/** In milliseconds. What is on its way may still arrive. */
const pauses = [500, 1_000, 3_000, 5_000];

/** Reads the object that was to change, to tell whether it has. */
export const findOutcome = async (
  access: Access,
  request: IncomingMessage,
  path: string,
  body: Buffer,
): Promise<
  { readonly isDone: boolean; readonly text: string; readonly error?: Failure } | undefined
> => {
  const reading = { method: "GET", headers: { accept: "application/json" } } as IncomingMessage;
  const [objectPath = ""] = path.split("?");

  if (request.method === "POST") {
    return undefined;
  }

  for (const pause of pauses) {
    await setTimeout(pause);

    try {
      const outgoing = openRequest(access, reading, objectPath);
      const { promise, resolve, reject } = Promise.withResolvers<IncomingMessage>();
      outgoing.on("response", resolve).on("error", reject).end();
      const head = await promise;
      const answer = await readLimitedText({ body: head });
      const { statusCode = 0 } = head;

      if (statusCode >= 500) {
        continue;
      }

      const done = isDone(request.method, parse(body.toString()), statusCode, parse(answer));

      if (done === undefined) {
        return undefined;
      }

      return {
        isDone: done,
        text: request.method === "DELETE" ? JSON.stringify(success) : answer,
        ...(!done && {
          error: new Failure(502, new Error("The connection broke, and nothing has changed")),
        }),
      };
    } catch (error) {
      // Otherwise the line may be back in a moment.
      if (isForTooLargeAnswer(error)) {
        return undefined;
      }
    }
  }

  return undefined;
};

const success = { kind: "Status", apiVersion: "v1", metadata: {}, status: "Success" };
