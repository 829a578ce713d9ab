import type { ClientRequest, IncomingMessage, ServerResponse } from "node:http";
import { pipeline } from "node:stream";
import { setTimeout } from "node:timers/promises";
import { isOfProgramInCluster } from "#kube/api/paths.ts";
import { countSize } from "#kube/api/read-answer.ts";
import type { Access, AccessFinder } from "./access.ts";
import { dropKeptConnections } from "./connections.ts";
import { toFailure } from "./failures.ts";
import { findOutcome, LostAnswer } from "./lost-answers.ts";
import { findNext } from "./redirects.ts";
import { askWithFreshCredentials, openRequest, withoutOwn } from "./requests.ts";
import { tell } from "./tell.ts";

/** A body up to this size is kept, to be sent again with newer credentials. */
const longestKeptBody = 4 * 1024 * 1024;

const readBody = async (request: IncomingMessage) => {
  const { "content-length": length, "transfer-encoding": encoding } = request.headers;

  if (encoding || Number(length ?? 0) > longestKeptBody) {
    return request;
  }

  return Buffer.concat(length ? await Array.fromAsync(request as AsyncIterable<Buffer>) : []);
};

/** In milliseconds, within the answer to a change. The server has all of it before it begins. */
const longestPause = 20_000;

/** With a part of the answer to a change, nobody could tell whether it was done. */
const readWhole = async (answer: AsyncIterable<Buffer>) => {
  const count = countSize();

  try {
    return await Array.fromAsync(answer, (piece) => {
      count(piece.length);

      return piece;
    });
  } catch (error) {
    throw new LostAnswer(error);
  }
};

const mostRedirects = 10;
const mostDelays = 10;

/** In seconds. Who has to wait for longer is told so. */
const longestDelay = 15;

/** The cluster is busy, and says in how many seconds it is to be asked again. As kubectl does. */
const readDelay = ({ statusCode = 0, headers }: IncomingMessage): number | undefined => {
  const seconds = Number(headers["retry-after"]);
  const isBusy = statusCode === 429 || statusCode >= 500;

  return isBusy && seconds >= 0 && seconds <= longestDelay ? seconds * 1_000 : undefined;
};

/** The cluster has ended a connection just as it was to be used again, and has not read the request. */
const isUnread = (error: unknown) =>
  ["ECONNRESET", "EPIPE"].includes((error as NodeJS.ErrnoException).code ?? "");

/** In milliseconds. After a change of the network, a kept connection may lead nowhere, and says nothing of it. */
const longestSilence = 5_000;

type Sent = { readonly outgoing: ClientRequest; readonly head: Promise<IncomingMessage> };

/** Hands a request on to the cluster, and its answer back as it comes. */
export const forward = async (
  finder: AccessFinder,
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
): Promise<void> => {
  const isReading = request.method === "GET";
  const isChange = !isReading && !isOfProgramInCluster(path);
  const leaving = new AbortController();
  response.once("close", () => leaving.abort());
  let access: Access | undefined;
  let body: IncomingMessage | Buffer | undefined;

  const send = (by: Access, at: string): Sent => {
    const { promise, resolve, reject } = Promise.withResolvers<IncomingMessage>();
    const outgoing = openRequest(by, request, at);
    const leave = () => outgoing.destroy();
    response.once("close", leave);
    outgoing.once("close", () => response.off("close", leave));
    outgoing.once("response", (head) => {
      if (isChange) {
        outgoing.setTimeout(longestPause, () => outgoing.destroy());
      }

      resolve(head);
    });
    outgoing.on("error", (error) =>
      reject(!isReading && outgoing.writableFinished ? new LostAnswer(error) : error),
    );

    if (Buffer.isBuffer(body)) {
      outgoing.end(body);
    } else {
      pipeline(body ?? [], outgoing, () => {});
    }

    return { outgoing, head: promise };
  };

  /** Asks on a new connection, too, where a kept one stays silent, and takes the first answer. */
  const askTwice = async (by: Access, at: string, first: Sent): Promise<IncomingMessage> => {
    dropKeptConnections(by.agent);
    const both = [first, send(by, at)];
    const answered = both.map(async (sent) => ({ sent, head: await sent.head }));

    try {
      const { sent, head } = await Promise.any(answered);
      both.find((other) => other !== sent)?.outgoing.destroy();

      return head;
    } catch (error) {
      throw (error as AggregateError).errors[1];
    }
  };

  const read = async (by: Access, at: string): Promise<IncomingMessage> => {
    const sent = send(by, at);
    const { outgoing, head } = sent;

    if (!isReading) {
      return head;
    }

    const answering = new AbortController();
    const silence = setTimeout(longestSilence, true, { signal: answering.signal });

    try {
      const isSilent = await Promise.race([head.then(() => false), silence]);

      return isSilent && outgoing.reusedSocket ? await askTwice(by, at, sent) : await head;
    } catch (error) {
      if (outgoing.reusedSocket && isUnread(error) && !response.destroyed) {
        return read(by, at);
      }

      throw error;
    } finally {
      silence.catch(() => {});
      answering.abort();
    }
  };

  const ask = async (
    by: Access,
    at = path,
    redirects = 0,
    delays = 0,
  ): Promise<{ readonly head: IncomingMessage }> => {
    access = by;
    const head = await read(by, at);
    const delay = Buffer.isBuffer(body) && delays < mostDelays ? readDelay(head) : undefined;

    if (delay !== undefined) {
      head.resume();
      await setTimeout(delay, undefined, { signal: leaving.signal });

      return ask(by, at, redirects, delays + 1);
    }

    const next = redirects < mostRedirects ? findNext(request, by, at, head) : undefined;

    if (!next) {
      return { head };
    }

    head.resume();

    return ask(next.access, next.path, redirects + 1, delays);
  };

  const answer = (code: number, text: string) =>
    response.writeHead(code, { "content-type": "application/json" }).end(text);

  try {
    body = await readBody(request);
    const { head } = await askWithFreshCredentials(finder, ask, Buffer.isBuffer(body));
    const text = isChange ? await readWhole(head) : head;
    response.writeHead(head.statusCode ?? 502, head.statusMessage, withoutOwn(head.headers));
    // A watch may have nothing to tell for a long time.
    response.flushHeaders();
    // An answer that breaks off must not look as if it had ended.
    pipeline(text, response, () => {});
  } catch (error) {
    const outcome =
      error instanceof LostAnswer && access && Buffer.isBuffer(body)
        ? await findOutcome(access, request, path, body)
        : undefined;

    if (response.destroyed) {
      return;
    }

    if (outcome?.isDone) {
      answer(200, outcome.text);

      return;
    }

    const failure = toFailure(outcome?.error ?? error, access);
    tell(failure.message);
    answer(failure.code, failure.describe());
  }
};
