/*
 * Makes up a container's log from its start, its end and the clock, without storing a line. A
 * source tells how many lines are due by a moment and what the line at an index is, and an index
 * gives the same line each time. The handler picks the container and the run to read, refuses
 * where there is none, and then writes what is due. While it follows, one index moves on through
 * the source, so no line is written twice.
 */
import { setTimeout as sleep } from "node:timers/promises";
import type { Call } from "../call.ts";
import { readCommand } from "../life/commands.ts";
import { badRequest, notFound } from "../refusal.ts";
import type { Store, StoredObject } from "../store.ts";

type Line = { readonly time: number; readonly text: string };

/** What a container prints, as far as its time has come. */
type Source = {
  readonly getCount: (until: number) => number;
  readonly getLine: (index: number) => Line;
};

// What keeps old containers from printing days of log.
const longestLog = 5_000;

const paths = ["/", "/api/orders", "/api/orders/1042", "/api/cart", "/healthz", "/static/app.js"];

/**
 * The entries look mixed but repeat after 101 lines, of which one is an error and six are
 * warnings. Index 0 gives 7919 % 101 = 41, which is the sixth path, 3 ms and an info line.
 */
const writeEntry = (index: number) => {
  const number = ((index + 1) * 7919) % 101;
  const path = paths[number % paths.length];
  const duration = 2 + (number % 40);

  return number === 13
    ? `level=error msg="could not reach the database, trying again" attempt=1 error="connection refused"`
    : number % 17 === 0
      ? `level=warn msg="slow answer" path=${path} duration=${duration * 50}ms`
      : `level=info msg="answered" method=GET path=${path} status=200 duration=${duration}ms`;
};

const createSource = (
  container: StoredObject["spec"],
  started: number,
  ended = Number.POSITIVE_INFINITY,
): Source => {
  const course = readCommand(container);
  const lines = course?.lines;
  const count = lines?.length ?? 1;
  // A command without an interval prints its lines once, all at the start. Without a course, one
  // line comes every 2 seconds: after 5 seconds, floor(5000 / 2000 + 1) = 3 lines are due.
  const interval = (course ? course.interval : 2) ?? 0;

  return {
    getCount: (until) =>
      interval
        ? count * Math.floor((Math.min(until, ended) - started) / (interval * 1_000) + 1)
        : count,
    // With 3 lines every 10 seconds, index 7 falls in the third round: the second line, 20 seconds
    // after the start.
    getLine: (index) => ({
      time: started + Math.floor(index / count) * interval * 1_000,
      text: lines?.[index % count] ?? writeEntry(index),
    }),
  };
};

/** The log of a container: what its command would print, or the entries of a busy web server. */
export const createLogs =
  (store: Store) =>
  async ({ resource, namespace, name = "", parameters, response }: Call) => {
    const pod = store.get("/pods", namespace, name);

    if (!pod) {
      throw notFound(resource, name);
    }

    const names = pod.spec.containers.map((one: { name: string }) => one.name);
    const wanted = parameters.get("container") || (names.length === 1 ? names[0] : undefined);
    const container = pod.spec.containers.find((one: { name: string }) => one.name === wanted);
    const status = pod.status.containerStatuses?.find(
      (one: { name: string }) => one.name === wanted,
    );

    if (!wanted) {
      throw badRequest(
        `a container name must be specified for pod ${name}, choose one of: [${names.join(" ")}]`,
      );
    }

    if (!container) {
      throw badRequest(`container ${wanted} is not valid for pod ${name}`);
    }

    const isFlag = (key: string) => ["true", "1"].includes(parameters.get(key) ?? "");
    // A container between two runs shows the log of the run that ended last.
    const state = isFlag("previous")
      ? status?.lastState.terminated
      : (status?.state.running ?? status?.state.terminated ?? status?.lastState.terminated);

    if (!state) {
      throw badRequest(
        isFlag("previous")
          ? `previous terminated container "${wanted}" in pod "${name}" not found`
          : `container "${wanted}" in pod "${name}" is waiting to start: ${status?.state.waiting.reason ?? "ContainerCreating"}`,
      );
    }

    const source = createSource(
      container,
      Date.parse(state.startedAt),
      state.finishedAt && Date.parse(state.finishedAt),
    );
    // A limit that isn't given is infinite, which turns `since` into minus infinity and lets every
    // line pass.
    const number = (key: string) =>
      parameters.has(key) ? Number(parameters.get(key)) : Number.POSITIVE_INFINITY;
    const since = parameters.get("sinceTime")
      ? Date.parse(parameters.get("sinceTime") ?? "")
      : Date.now() - number("sinceSeconds") * 1_000;
    let bytesLeft = number("limitBytes");
    let index = 0;

    const writeUntilNow = () => {
      const lines: string[] = [];

      for (const end = source.getCount(Date.now()); index < end; index += 1) {
        const { time, text } = source.getLine(index);

        if (time >= since) {
          const stamp = `${new Date(time).toISOString().replace("Z", "000000Z")} `;
          lines.push(`${isFlag("timestamps") ? stamp : ""}${text}\n`);
        }
      }

      const content = Buffer.from(lines.join("")).subarray(0, Math.min(bytesLeft, 2 ** 30));
      bytesLeft -= content.length;
      response.write(content);
    };

    // A restarted container has another start time and a deleted pod has none, so both end the
    // following.
    const isRunning = () =>
      store
        .get("/pods", namespace, name)
        ?.status.containerStatuses.some(
          (one: StoredObject) =>
            one.name === wanted && one.state.running?.startedAt === state.startedAt,
        );

    const count = source.getCount(Date.now());
    // The tail is counted before `since` drops lines, and is cut to the longest log: with 12,000
    // lines due and no tail asked for, writing starts at index 7,000.
    index = Math.max(0, count - Math.min(longestLog, number("tailLines")));
    // Refusals must be thrown before this, as the status is fixed once the head is written.
    response.writeHead(200, { "content-type": "text/plain" });
    writeUntilNow();

    while (isFlag("follow") && bytesLeft > 0 && !response.closed && isRunning()) {
      await sleep(200, undefined, { ref: false });
      writeUntilNow();
    }

    response.end();
  };
