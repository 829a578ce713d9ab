import type { Log } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { chainSignal, onAbort } from "#core/utilities/events/abort.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { isKubeStatusData, isPlainRecord, type PartialMetadata } from "./documents.ts";
import type { QueryRecord } from "./json-api.ts";
import type { KubeJsonApi } from "./kube-json-api.ts";
import { KubeStatus } from "./kube-status.ts";
import { isForTooLargeAnswer } from "./read-answer.ts";
import { readLines } from "./read-lines.ts";

/** A change, with the object as it is now, or as it was last. */
export type KubeWatchEvent = {
  readonly type: "ADDED" | "MODIFIED" | "DELETED" | "BOOKMARK" | "ERROR";
  readonly object: { readonly metadata: PartialMetadata };
};

export type WatchOptions = {
  /** Empty for all namespaces. */
  readonly namespace?: string | undefined;
  /** Told of changes, and of failures, after which the watch goes on unless they are 401, 404 or 413. */
  readonly callback?: (event: KubeWatchEvent | undefined, error: unknown) => void;
  /** Reads the objects anew where the server can't tell what has changed meanwhile. Rejects on failure. */
  readonly relist?: () => Promise<unknown>;
  readonly query?: QueryRecord;
  /** After how many seconds the server is to end an answer. The watch goes on then. */
  readonly timeout?: number;
  readonly abortController?: AbortController;
  /** Names it in the log. */
  readonly watchId?: string;
};

/** What a watch needs of a `KubeApi`. */
type Watched = {
  readonly request: Pick<KubeJsonApi, "getResponse">;
  readonly getWatchUrl: (namespace?: string, query?: QueryRecord) => string;
  readonly getResourceVersion: (namespace?: string) => string | undefined;
  readonly setResourceVersion: (namespace: string | undefined, version: string) => void;
  /** The version that the server has come to. */
  readonly fetchCurrentVersion: (
    namespace: string | undefined,
    signal: AbortSignal,
  ) => Promise<string | undefined>;
  readonly modifyWatchEvent: (event: KubeWatchEvent) => void;
};

type Dependencies = {
  readonly logError: Log;
  readonly logInfo: Log;
  readonly logWarn: Log;
  readonly setControlledTimeout: SetTimer;
};

const idleLimit = 120_000;

/** After so many milliseconds, an answer was one, also without an event. What stands between ends quiet ones. */
const soundAnswer = 5_000;

/** In milliseconds, before the next attempt: longer each time, up to five minutes. */
export const nextWatchRetryDelay = (attempt: number): number =>
  Math.min(1_000 * 2 ** attempt, 300_000);

/**
 * Follows the changes of a kind's objects until it is stopped, whatever becomes of the connection. It goes
 * on from the last change that it has told of, so that none is missed.
 */
export const startWatch = (
  api: Watched,
  { logError, logInfo, logWarn, setControlledTimeout }: Dependencies,
  options: WatchOptions & { readonly watchId: string },
): Disposer => {
  const { namespace, callback = noop, relist, query, timeout = 600, watchId } = options;
  const stopping = new AbortController();
  chainSignal(stopping, options.abortController?.signal);

  const name = `watch (${watchId})`;
  let version = api.getResourceVersion(namespace);

  const tell = (path: string, event: KubeWatchEvent | undefined, error?: unknown) => {
    if (stopping.signal.aborted) {
      return;
    }

    try {
      callback(event, error);
    } catch (failure) {
      logError(`${name} callback failed ${path}`, failure);
    }
  };

  const startAttempt = (attemptNumber: number, isRetry = true) => {
    const attempt = new AbortController();
    const { signal } = attempt;
    const path = api.getWatchUrl(namespace, { resourceVersion: version ?? "", ...query });
    let hasWorked = false;
    let isOver = false;
    let cancelRetry: Disposer = noop;
    let cancelIdle: Disposer = noop;
    let cancelSound: Disposer = noop;

    const cancelTimers = () => {
      cancelRetry();
      cancelIdle();
      cancelSound();
    };

    chainSignal(attempt, stopping.signal);
    onAbort(signal, () => {
      cancelTimers();

      if (stopping.signal.aborted) {
        logInfo(`${name} aborted ${path}`);
      }
    });

    const retryLater = (retry: (nextNumber: number) => void, number: number) => {
      cancelTimers();

      if (!signal.aborted) {
        cancelRetry = setControlledTimeout(() => retry(number + 1), nextWatchRetryDelay(number));
      }
    };

    const relistAndRestart = async (number: number) => {
      try {
        await relist?.();
      } catch (error) {
        if (!signal.aborted) {
          logWarn(`${name} failed to re-list ${path}`, error);
          retryLater(relistAndRestart, number);
        }

        return;
      }

      if (!signal.aborted) {
        version = api.getResourceVersion(namespace);
        restart(number);
      }
    };

    /** Only what ends an attempt first has a say in how it goes on. */
    const endBy = (goOn: () => void) => {
      if (!isOver && !signal.aborted) {
        isOver = true;
        goOn();
      }
    };

    /** The attempt's own end, without which its answer would stay open beside the next. */
    const restart = (number: number) => {
      isOver = true;
      attempt.abort();
      startAttempt(number);
    };

    const retry = () => retryLater(restart, hasWorked ? 0 : attemptNumber);

    const recycle = (reason: string) =>
      endBy(() => {
        logInfo(`${name} ${reason}, retrying now ${path}`);
        restart(0);
      });

    const recoverFrom = (status: number) => {
      cancelTimers();

      if (status !== 401 && status !== 404) {
        retryLater(relistAndRestart, hasWorked ? 0 : attemptNumber);
      }
    };

    const watchForSilence = () => {
      cancelIdle();
      cancelIdle = setControlledTimeout(() => recycle(`idle for ${idleLimit / 1_000}s`), idleLimit);
    };

    const takeLine = (line: string) => {
      const event = unwrapResultOrUndefined(json.parse(line));

      if (event === undefined) {
        return;
      }

      if (!isPlainRecord(event)) {
        logWarn(`${name} ignored a malformed event ${path}`, line);
        return;
      }

      if (event.type === "ERROR" && isKubeStatusData(event.object)) {
        const status = new KubeStatus(event.object);

        endBy(() => {
          logWarn(`${name} error status ${path}`, { code: status.code });
          recoverFrom(status.code);
          tell(path, undefined, status);
        });

        return;
      }

      hasWorked = true;
      watchForSilence();

      try {
        const newVersion = takeEvent(event as KubeWatchEvent);
        version = newVersion ?? version;
      } catch (error) {
        logWarn(`${name} ignored a malformed event ${path}`, error);
        return;
      }

      if (event.type !== "BOOKMARK") {
        tell(path, event as KubeWatchEvent);
      }
    };

    /** Gives the version that the watch has come to. */
    const takeEvent = (event: KubeWatchEvent) => {
      if (event.type !== "BOOKMARK") {
        api.modifyWatchEvent(event);

        return event.type === "ERROR" ? undefined : event.object.metadata.resourceVersion;
      }

      const bookmark = event.object?.metadata?.resourceVersion;

      if (bookmark) {
        api.setResourceVersion(namespace, bookmark);
      }

      return bookmark;
    };

    const takeResponse = async (response: Response) => {
      if (!response.ok) {
        endBy(() => {
          logWarn(`${name} error response ${path}`, { status: response.status });
          recoverFrom(response.status);
          tell(path, undefined, response);
        });

        return;
      }

      if (!response.body) {
        endBy(() => {
          logWarn(`${name} did not return a body`);
          retry();
        });

        return;
      }

      if (timeout > 0) {
        cancelRetry = setControlledTimeout(
          () => recycle("timeout set, but not retried"),
          timeout * 1_100,
        );
      }

      watchForSilence();
      cancelSound = setControlledTimeout(() => {
        hasWorked = true;
      }, soundAnswer);

      let failure: unknown;

      try {
        for await (const line of readLines(response.body)) {
          if (isOver || signal.aborted) {
            return;
          }

          takeLine(line);
        }
      } catch (error) {
        failure = error;
      }

      endBy(() => {
        logInfo(`${name} ${failure ? "error" : "end"} ${path}`, ...(failure ? [failure] : []));

        if (isForTooLargeAnswer(failure)) {
          cancelTimers();
          tell(path, undefined, failure);
        } else {
          retry();
        }
      });
    };

    /** Whether the server has an older database since the break, and so nothing to tell until it has caught up. */
    const wasSetBack = async () => {
      const current = await api.fetchCurrentVersion(namespace, signal).catch(noop);

      return Number(current) < Number(version);
    };

    const request = async () => {
      if (isRetry && relist && (await wasSetBack())) {
        endBy(() => {
          logWarn(`${name} found the server set back ${path}`);
          void relistAndRestart(attemptNumber);
        });

        return;
      }

      if (signal.aborted) {
        return;
      }

      logInfo(`${name} ${isRetry ? "retried" : "started"} ${path}`);

      const response = await api.request
        .getResponse(path, { query: timeout > 0 ? { timeoutSeconds: timeout } : {} }, { signal })
        .catch((error) => {
          endBy(() => {
            logError(`${name} threw ${path}`, error);
            retry();
            tell(path, undefined, error);
          });
        });

      if (response && !signal.aborted) {
        await takeResponse(response);
      }
    };

    void request();
  };

  startAttempt(0, false);

  return () => stopping.abort();
};
