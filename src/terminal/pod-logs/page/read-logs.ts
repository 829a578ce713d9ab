import { comparer, computed, type IComputedValue, observable, reaction, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  clusterIsReadyInjectionToken,
  waitForClusterToBeReadyInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { LogLine } from "../contracts.ts";
import { followLog } from "../follow-log.ts";
import { keepNewest, mergeLines, replaceLines } from "../merge-lines.ts";

/** How much of all logs of a tab together is kept. */
const limits = { mostLines: 300_000, mostCharacters: 100_000_000 };

/** A day: the longest time that timers know well. */
const untilSomethingHappens = 24 * 60 * 60 * 1_000;

/** New lines show together, after so many milliseconds at the latest. */
const longestWait = 100;

/** A container whose log is read. */
export type LogSource = { readonly pod: Pod; readonly containerName: string };

/** The lines that are left out at first, since a log may be long and few want to see all of it. */
type OlderLines = {
  readonly areThere: IComputedValue<boolean>;
  readonly areLoading: IComputedValue<boolean>;
  readonly load: () => Promise<void>;
};

type Followed = { readonly key: string; readonly ending: AbortController; isGone: boolean };

/** Gathers what can be read of older lines, until they are wanted. */
const createOlderLines = () => {
  const readings = observable.set<() => Promise<unknown>>([], { deep: false });
  const loads = observable.set<Promise<unknown>>([], { deep: false });

  const load = async () => {
    if (readings.size > 0) {
      const loading = Promise.all([...readings].map((read) => read()));
      runInAction(() => {
        readings.clear();
        loads.add(loading);
      });
      void loading.finally(() => runInAction(() => loads.delete(loading)));
    }

    await Promise.all(loads);
  };

  return {
    add: (read: () => Promise<unknown>) => runInAction(() => void readings.add(read)),
    older: {
      areThere: computed(() => readings.size > 0),
      areLoading: computed(() => loads.size > 0),
      load,
    } satisfies OlderLines,
  };
};

const keyOf = ({ pod, containerName }: LogSource) => `${pod.getId()}/${containerName}`;

/** Where its log is read: at the same place as that of a pod of its name before. */
const placeOf = ({ pod, containerName }: LogSource) => `${pod.selfLink}/${containerName}`;

/** Stands before the first line of a pod that has got the name of another. */
const getLineBefore = (first: LogLine): LogLine => ({
  ...first,
  ordinal: -1,
  content: `\x1b[3m— Another pod has got the name ${first.podName}. Its log begins here. —\x1b[23m`,
});

/** What of a container tells whether there is more to read of it. */
const describeContainer = (source: LogSource | undefined) => {
  const status = source?.pod
    .getContainerStatuses()
    .find(({ name }) => name === source.containerName);

  return {
    isGone: source === undefined,
    isOver: ["Succeeded", "Failed"].includes(source?.pod.getStatusPhase() ?? ""),
    hasRestarted: (status?.restartCount ?? 0) > 0,
    isRunning: status?.state?.running !== undefined,
    containerId: status?.containerID,
  };
};

/** The logs of containers in one list, which grows while they write. */
export const readLogsInjectable = make("read-logs", (di) => {
  const delay = di.inject(delayInjectionToken);
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
  const waitForClusterToBeReady = di.inject(waitForClusterToBeReadyInjectionToken);

  return (
    clusterId: string,
    sources: IComputedValue<readonly LogSource[]>,
  ): {
    readonly lines: IComputedValue<readonly LogLine[]>;
    /** Why containers tell nothing now. */
    readonly problems: IComputedValue<readonly string[]>;
    readonly older: OlderLines;
    readonly stop: Disposer;
  } => {
    const clusterIsReady = di.inject(clusterIsReadyInjectionToken, clusterId);
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const lines = observable.box<readonly LogLine[]>([], { deep: false });
    const problems = observable.map<string, string>();
    /** By the place where their logs are read. */
    const followed = new Map<string, Followed>();
    const { add: addOlder, older } = createOlderLines();
    const stopping = new AbortController();
    const { signal } = stopping;
    let unshown: (readonly LogLine[])[] = [];
    let connection = new AbortController();

    // Once the cluster is back, an answer from before may stay silent for ever.
    const stopEndingAnswers = reaction(
      () => clusterIsReady.get(),
      (isReady) => {
        if (!isReady) {
          connection.abort(new Error("The cluster is not connected"));
          connection = new AbortController();
        }
      },
    );

    const update = (getLines: (current: readonly LogLine[]) => readonly LogLine[]) =>
      runInAction(() => lines.set(keepNewest(getLines(lines.get()), limits)));

    const showAll = () => {
      const added = unshown.reduce(mergeLines, []);
      unshown = [];

      if (!signal.aborted) {
        update((current) => mergeLines(current, added));
      }
    };

    const show = (added: readonly LogLine[]) => {
      if (unshown.length === 0) {
        setControlledTimeout(showAll, longestWait);
      }

      unshown.push(added);
    };

    const follow = async (source: LogSource) => {
      const key = keyOf(source);
      const place = placeOf(source);
      const ending = new AbortController();
      const before = followed.get(place);
      const current: Followed = { key, ending, isGone: false };
      followed.set(place, current);
      // All lines would come twice.
      before?.ending.abort();
      const { pod, containerName } = source;
      const findSource = () => sources.get().find((each) => keyOf(each) === key);
      const path = `${pod.selfLink}/log`;
      const podName = pod.getName();
      showAll();

      const lastLine = lines
        .get()
        .findLast((line) => line.podName === podName && line.containerName === containerName);
      let isOfAnother = lastLine !== undefined && before?.key !== key;

      await followLog({
        podName,
        containerName,
        lastLine,
        mostLines: Math.ceil(limits.mostLines / sources.get().length),
        signal: AbortSignal.any([signal, ending.signal]),
        hasRestarted: () => describeContainer(findSource()).hasRestarted,
        request: async (query, requestSignal) => {
          // A request would reach the cluster also after the user has disconnected it.
          await waitForClusterToBeReady(clusterId);

          return fetchFromCluster(`${path}?${new URLSearchParams(query)}`, {
            signal: AbortSignal.any([requestSignal, connection.signal]),
          });
        },
        onLines: (added) => {
          show([...(isOfAnother ? added.slice(0, 1).map(getLineBefore) : []), ...added]);
          isOfAnother = false;
        },
        onOlder: addOlder,
        onHistory: (history) => {
          showAll();
          update((current) => replaceLines(current, history));
        },
        onProblem: (problem) =>
          runInAction(() => {
            if (problem) {
              problems.set(key, problem);
            } else {
              problems.delete(key);
            }
          }),
        waitForMore: async (milliseconds, hasEnded) => {
          const changed = new AbortController();
          const stopWatching = reaction(
            () => describeContainer(findSource()),
            () => changed.abort(),
            { equals: comparer.structural },
          );
          const untilChanged = AbortSignal.any([signal, changed.signal]);
          const mayWaitLong = hasEnded && !describeContainer(findSource()).isRunning;
          await delay(mayWaitLong ? untilSomethingHappens : milliseconds, untilChanged);
          stopWatching();
          const { isGone, isOver } = describeContainer(findSource());

          return !isGone && !(isOver && hasEnded);
        },
      });

      runInAction(() => problems.delete(key));

      // It may come back.
      current.isGone = !findSource();
    };

    const stopFollowing = reaction(
      () => sources.get(),
      (current) => {
        for (const source of current) {
          const known = followed.get(placeOf(source));

          if (!known || known.isGone || known.key !== keyOf(source)) {
            void follow(source);
          }
        }
      },
      { fireImmediately: true },
    );

    return {
      lines: computed(() => lines.get()),
      problems: computed(() => [...new Set(problems.values())]),
      older,
      stop: disposer(stopFollowing, stopEndingAnswers, () => stopping.abort()),
    };
  };
});
