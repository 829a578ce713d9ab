/*
 * Runs followLog against a cluster in memory whose connections break after a given number of
 * characters. createLog writes numbered lines, createCluster answers queries with them, and follow
 * joins what onLines and onHistory tell into one list. Since the numbers follow the order of
 * writing, comparing that list with numbered shows a gap, a repetition and a wrong order alike.
 * The last test stands apart and counts the matches of search patterns.
 */
import { expect, it } from "vitest";
import type { LogLine } from "./contracts.ts";
import { followLog, type LogQuery } from "./follow-log.ts";
import { mergeLines, replaceLines } from "./merge-lines.ts";
import { countMatches, toPattern } from "./search-lines.ts";

const start = Date.UTC(2026, 2, 1, 10);

/** Several lines share each instant, and many a second. */
const createLog = (count: number, first = 0) =>
  Array.from({ length: count }, (_, index) => {
    const number = first + index;
    const time = new Date(start + Math.floor(number / 3) * 40).toISOString();

    return `${time.replace("Z", "000000Z")} line ${number}`;
  });

/** Answers as Kubernetes does, and breaks off wherever it is told to. */
const createCluster = (
  logs: {
    current: readonly string[];
    previous?: readonly string[];
    /** What comes only after a while to who follows the log. */
    late?: readonly string[];
  },
  breaks: number[],
  breaksOfHistory: number[] = [],
) => ({
  requests: [] as LogQuery[],
  hasRestarted: () => logs.previous !== undefined,

  async request(query: LogQuery): Promise<Response> {
    this.requests.push(query);
    const log = query.previous ? logs.previous : logs.current;

    if (!log) {
      return Response.json({ message: "previous terminated container not found" }, { status: 400 });
    }

    // Only whole seconds are compared, so a query since 10:00:01.680 gets everything from 10:00:01
    // on again, and followLog must leave out what it knows.
    const since = query.sinceTime?.slice(0, 19) ?? "";
    const tail = Number(query.tailLines ?? log.length);
    const text = [...log, ...(query.follow ? [] : (logs.late ?? []).map((line) => line.trim()))]
      .filter((line) => line.slice(0, 19) >= since)
      .slice(-tail)
      .map((line) => `${line}\n`)
      .join("");
    // Each answer uses up one break. At 0 the error comes before any text, and once the list is
    // empty, the text comes whole and the stream closes.
    const end = (query.follow ? breaks : breaksOfHistory).shift();

    const pieces = [text.slice(0, end), ...(query.follow && logs.late ? [logs.late.join("")] : [])];

    return new Response(
      new ReadableStream<Uint8Array<ArrayBuffer>>({
        pull: async (controller) => {
          const piece = pieces.shift();
          await new Promise((resolve) => setTimeout(resolve, 10));

          if (piece) {
            controller.enqueue(new TextEncoder().encode(piece));
          } else if (end === undefined) {
            controller.close();
          } else {
            controller.error(new Error("The connection is broken"));
          }
        },
      }),
    );
  },
});

const follow = async (
  cluster: ReturnType<typeof createCluster>,
  onBreak = () => {},
  onOlder = (readOlder: () => Promise<unknown>): unknown => readOlder(),
) => {
  let lines: readonly LogLine[] = [];

  await followLog({
    podName: "web",
    containerName: "web",
    lastLine: undefined,
    mostLines: 100_000,
    hasRestarted: () => cluster.hasRestarted(),
    signal: new AbortController().signal,
    // Called as a method, since request notes its queries in this.requests.
    request: (query) => cluster.request(query),
    onLines: (added) => {
      lines = mergeLines(lines, added);
    },
    onOlder,
    onHistory: (history) => {
      lines = replaceLines(lines, history);
    },
    onProblem: () => {},
    waitForMore: async (_, hasEnded) => {
      onBreak();

      // After a break it goes on without a pause, and after a proper end followLog returns.
      return !hasEnded;
    },
  });
  // What is older may still be on its way.
  await expect.poll(() => lines.length).toBeGreaterThan(0);
  await new Promise((resolve) => setTimeout(resolve, 150));

  return lines.map(({ content }) => content);
};

const numbered = (count: number) => Array.from({ length: count }, (_, index) => `line ${index}`);

it("reads a log whole, wherever the connection breaks", async () => {
  for (const breaks of [[], [0], [1], [50], [777, 3_000, 10], [20_000, 100, 100]]) {
    const cluster = createCluster({ current: createLog(900) }, [...breaks]);

    expect(await follow(cluster)).toEqual(numbered(900));
  }
});

it("shows the end of a long log first, and then all of it", async () => {
  const cluster = createCluster({ current: createLog(5_000) }, []);

  expect(await follow(cluster)).toEqual(numbered(5_000));
  expect(cluster.requests[0]).toMatchObject({ follow: "true", tailLines: "1000" });
});

it("leaves what is older until it is wanted", async () => {
  const cluster = createCluster({ current: createLog(5_000) }, []);

  expect(await follow(cluster, undefined, () => {})).toEqual(numbered(5_000).slice(-1_000));
  expect(cluster.requests).toHaveLength(1);
});

it("goes on where the line broke while older lines came", async () => {
  // The first 70,000 characters hold 1,734 whole lines, and the next query starts at the time of
  // the last of them. Its answer breaks after 10 characters, without a line, so the same query is
  // repeated.
  const cluster = createCluster({ current: createLog(5_000) }, [], [70_000, 10]);

  expect(await follow(cluster)).toEqual(numbered(5_000));
  expect(cluster.requests.at(-1)).toHaveProperty("sinceTime");
});

it("has no line twice that is written while the rest is on its way", async () => {
  const late = createLog(300, 2_000).map((line) => `${line}\n`);

  expect(await follow(createCluster({ current: createLog(2_000), late }, []))).toEqual(
    numbered(2_300),
  );
});

it("reads what a container has written before its restart", async () => {
  const logs = { current: createLog(20, 30), previous: createLog(30) };

  expect(await follow(createCluster(logs, []))).toEqual(numbered(50));
});

it("has no line twice of a container that waits for its next start", async () => {
  const log = createLog(20);
  const cluster = createCluster({ current: log, previous: log }, []);
  const slowly = {
    ...cluster,
    request: async (query: LogQuery) => {
      // Lets the previous log arrive first. Its last line is then the known one, after which the
      // same log has nothing new.
      await new Promise((resolve) => setTimeout(resolve, query.follow ? 100 : 0));

      return cluster.request(query);
    },
  };

  expect(await follow(slowly)).toEqual(numbered(20));
});

it("shows a log though the container before it has been removed from its node", async () => {
  const message = "unable to retrieve container logs for containerd://1f2e";
  // This comes with status 200, as a log would. It is refused only because it does not begin with
  // a digit.
  const cluster = createCluster({ current: createLog(20), previous: [message] }, []);
  const slowly = {
    ...cluster,
    request: async (query: LogQuery) => {
      await new Promise((resolve) => setTimeout(resolve, query.follow ? 100 : 0));

      return cluster.request(query);
    },
  };

  expect(await follow(slowly)).toEqual(numbered(20));
});

it("misses nothing of a container that restarts while the connection is broken", async () => {
  const logs: Parameters<typeof createCluster>[0] = { current: createLog(300) };
  const onBreak = () => {
    logs.previous = createLog(399);
    logs.current = createLog(101, 399);
  };

  expect(await follow(createCluster(logs, [5_000]), onBreak)).toEqual(numbered(500));
});

// An invalid pattern and empty matches count as nothing. The escapes before a quote and a hyphen
// are errors in a regular expression with the u flag, while the dot takes the emoji whole only
// with such a flag, so no single choice serves all rows.
it.each([
  [{ text: "a.b" }, "A.b, a.b and axb", 2],
  [{ text: "a.b", strictCase: true }, "A.b, a.b and axb", 1],
  [{ text: "a.b", regExp: true }, "A.b, a.b and axb", 3],
  [{ text: "x*", regExp: true }, "axb", 1],
  [{ text: "(", regExp: true }, "a (", 0],
  [{ text: '{\\"id\\":\\d}', regExp: true }, '{"id":1} {"id":2}', 2],
  [{ text: "a\\-b", regExp: true }, "a-b", 1],
  [{ text: "^.$", regExp: true }, "😀", 1],
  [{ text: "" }, "anything", 0],
])("finds %j in %j %i times", (search, text, count) => {
  const pattern = toPattern({ strictCase: false, regExp: false, ...search });

  expect(pattern ? countMatches(text, pattern) : 0).toBe(count);
});
