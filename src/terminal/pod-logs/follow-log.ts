import { readLimitedText } from "#kube/api/read-answer.ts";
import type { LogLine } from "./contracts.ts";
import { isAfter } from "./merge-lines.ts";
import { createLineParser } from "./parse-lines.ts";

/** So many lines come first, while the rest of a long log is on its way. */
const firstLines = 1_000;

/** Between attempts, in milliseconds. */
const shortestPause = 500;
const longestPause = 10_000;

export type LogQuery = Readonly<Record<string, string>>;

type FollowedLog = Pick<LogLine, "podName" | "containerName"> & {
  readonly request: (query: LogQuery, signal: AbortSignal) => Promise<Response>;
  readonly signal: AbortSignal;
  /** The last line that is known already, after which it goes on. */
  readonly lastLine: LogLine | undefined;
  readonly mostLines: number;
  /** Whether there was a container before this one. */
  readonly hasRestarted: () => boolean;
  readonly onLines: (lines: readonly LogLine[]) => void;
  /** Told of what is older than the first lines, and how to read it: that may be much. */
  readonly onOlder: (readOlder: () => Promise<unknown>) => void;
  /** These are all lines between the first and the last of them. Some may have been told of already. */
  readonly onHistory: (lines: readonly LogLine[]) => void;
  /** Why there is nothing to read: nothing once there is. */
  readonly onProblem: (problem: string | undefined) => void;
  /**
   * Waits until there may be more to read: for the time at most, unless the log has ended with its container.
   * Tells whether there will be.
   */
  readonly waitForMore: (milliseconds: number, hasEnded: boolean) => Promise<boolean>;
};

/** What is said to a request in the place of a log. */
class Refusal extends Error {}

/** Reads the log of a container to its end, over all its restarts, without a gap and without a line twice. */
export const followLog = async ({
  podName,
  containerName,
  request,
  signal,
  lastLine,
  mostLines,
  hasRestarted,
  onLines,
  onOlder,
  onHistory,
  onProblem,
  waitForMore,
}: FollowedLog): Promise<void> => {
  let last = lastLine;
  let pause = shortestPause;

  const read = async (query: LogQuery, take: (lines: readonly LogLine[]) => void) => {
    const response = await request(
      { container: containerName, timestamps: "true", ...query },
      signal,
    );

    if (!response.ok || !response.body) {
      throw new Refusal(readMessage(await readLimitedText(response)) || response.statusText);
    }

    const parser = createLineParser({ podName, containerName });
    let hasBegun = false;

    for await (const text of response.body.pipeThrough(new TextDecoderStream())) {
      // A log begins with a time. A node that has none any more says so in its place.
      if (!hasBegun && !/^\d/.test(text)) {
        throw new Refusal(text.trim());
      }

      hasBegun = true;
      take(parser.push(text));
    }

    take(parser.end());
  };

  /** What was read before comes again after a break, since Kubernetes counts in whole seconds. */
  const createTaking = () => {
    let isNew = false;

    return (lines: readonly LogLine[]) => {
      const known = isNew ? undefined : last;
      const start = known ? lines.findIndex((line) => isAfter(line, known)) : 0;
      const added = start === -1 ? [] : lines.slice(start);

      if (added.length > 0) {
        isNew = true;
        last = added.at(-1);
        pause = shortestPause;
        onProblem(undefined);
        onLines(added);
      }
    };
  };

  /** Reads a log that has ended, or as much as there is, and counts it. A refusal means that there is none. */
  const readHistory = async (query: LogQuery): Promise<number> => {
    const pieces: (readonly LogLine[])[] = [];

    const takeOver = () => {
      const lines = pieces.flat();
      // What is newer than that comes by itself.
      const end = lines.findLastIndex((line) => !last || !isAfter(line, last));
      const history = lines.slice(0, end + 1);
      onHistory(history);

      return history;
    };

    try {
      await read({ tailLines: String(mostLines), ...query }, (lines) => pieces.push(lines));
      const history = takeOver();
      // While a container waits for its next start, Kubernetes gives the same log for it and the one before.
      last ??= history.at(-1);

      return history.length;
    } catch (error) {
      if (signal.aborted || error instanceof Refusal) {
        return 0;
      }

      // What has come stays, and the rest of it comes from there on.
      const reached = takeOver().at(-1);
      await waitForMore(shortestPause, false);

      return readHistory(reached ? { ...query, sinceTime: reached.timestamp.text } : query);
    }
  };

  const readPrevious = async () => {
    const query = { previous: "true" };

    if ((await readHistory({ ...query, tailLines: String(firstLines) })) >= firstLines) {
      onOlder(() => readHistory(query));
    }
  };

  const readFirst = async () => {
    if (hasRestarted()) {
      void readPrevious();
    }

    const take = createTaking();
    let count = 0;

    await read({ follow: "true", tailLines: String(firstLines) }, (lines) => {
      take(lines);

      if (count < firstLines && count + lines.length >= firstLines) {
        onOlder(() => readHistory({}));
      }

      count += lines.length;
    });
  };

  const readFurther = async ({ timestamp }: LogLine) => {
    const sinceTime = timestamp.text;

    // The container may have restarted meanwhile, and then has its last words in another log.
    try {
      await read({ previous: "true", sinceTime }, createTaking());
    } catch (error) {
      if (!(error instanceof Refusal)) {
        throw error;
      }
    }

    await read({ follow: "true", sinceTime }, createTaking());
  };

  while (!signal.aborted) {
    let hasEnded = true;

    try {
      await (last ? readFurther(last) : readFirst());
    } catch (error) {
      hasEnded = false;

      if (!signal.aborted) {
        onProblem((error as Error).message);
      }
    }

    if (signal.aborted || !(await waitForMore(pause, hasEnded))) {
      return;
    }

    pause = Math.min(pause * 2, longestPause);
  }
};

const readMessage = (text: string): string => {
  try {
    return (JSON.parse(text) as { readonly message: string }).message;
  } catch {
    return text;
  }
};
