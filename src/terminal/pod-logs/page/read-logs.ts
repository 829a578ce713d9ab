import { comparer, computed, type IComputedValue, observable, reaction, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { LogLine } from "../contracts.ts";
import { followLog } from "../follow-log.ts";
import { keepNewest, mergeLines, replaceLines } from "../merge-lines.ts";

/** How much of all logs of a tab together is kept. */
const limits = { mostLines: 300_000, mostCharacters: 100_000_000 };

/** New lines show together, after so many milliseconds at the latest. */
const longestWait = 100;

/** A container whose log is read. */
export type LogSource = { readonly pod: Pod; readonly containerName: string };

const keyOf = ({ pod, containerName }: LogSource) => `${pod.getId()}/${containerName}`;

/** What of a container tells that there is more to read, or that there will be none. */
const describeContainer = ({ pod, containerName }: LogSource) => {
  const status = pod.getContainerStatuses().find(({ name }) => name === containerName);

  return {
    isOver: ["Succeeded", "Failed"].includes(pod.getStatusPhase() ?? ""),
    containerId: status?.containerID,
    hasRestarted: (status?.restartCount ?? 0) > 0,
    isRunning: status?.state?.running !== undefined,
  };
};

/** The logs of containers in one list, which grows while they write. */
export const readLogsInjectable = getInjectable({
  id: "read-logs",
  instantiate: (di) => {
    const delay = di.inject(delayInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);

    return (
      clusterId: string,
      sources: IComputedValue<readonly LogSource[]>,
    ): {
      readonly lines: IComputedValue<readonly LogLine[]>;
      /** Why containers tell nothing now. */
      readonly problems: IComputedValue<readonly string[]>;
      readonly stop: Disposer;
    } => {
      const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
      const lines = observable.box<readonly LogLine[]>([], { deep: false });
      const problems = observable.map<string, string>();
      const followed = new Set<string>();
      const stopping = new AbortController();
      const { signal } = stopping;
      let waiting: (readonly LogLine[])[] = [];

      const update = (getLines: (current: readonly LogLine[]) => readonly LogLine[]) =>
        runInAction(() => lines.set(keepNewest(getLines(lines.get()), limits)));

      const showWaiting = () => {
        const added = waiting.reduce(mergeLines, []);
        waiting = [];

        if (!signal.aborted) {
          update((current) => mergeLines(current, added));
        }
      };

      const show = (added: readonly LogLine[]) => {
        if (waiting.length === 0) {
          setControlledTimeout(showWaiting, longestWait);
        }

        waiting.push(added);
      };

      const follow = async (source: LogSource) => {
        const key = keyOf(source);
        const { pod, containerName } = source;
        const findSource = () => sources.get().find((each) => keyOf(each) === key);
        const path = `${pod.selfLink}/log`;

        await followLog({
          podName: pod.getName(),
          containerName,
          mostLines: Math.ceil(limits.mostLines / sources.get().length),
          signal,
          hasRestarted: describeContainer(source).hasRestarted,
          request: (query, requestSignal) =>
            fetchFromCluster(`${path}?${new URLSearchParams(query)}`, { signal: requestSignal }),
          onLines: show,
          onHistory: (history) => {
            showWaiting();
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
          waitForMore: async (milliseconds) => {
            const waitingToEnd = new AbortController();
            const stopWatching = reaction(
              () => {
                const current = findSource();

                return current && describeContainer(current);
              },
              () => waitingToEnd.abort(),
              { equals: comparer.structural },
            );
            await delay(milliseconds, AbortSignal.any([signal, waitingToEnd.signal]));
            stopWatching();
            const current = findSource();

            if (!current) {
              return "gone";
            }

            return describeContainer(current).isOver ? "no more" : "more";
          },
        });

        runInAction(() => problems.delete(key));
      };

      const stopFollowing = reaction(
        () => sources.get(),
        (current) => {
          for (const source of current.filter((each) => !followed.has(keyOf(each)))) {
            followed.add(keyOf(source));
            void follow(source);
          }
        },
        { fireImmediately: true },
      );

      return {
        lines: computed(() => lines.get()),
        problems: computed(() => [...new Set(problems.values())]),
        stop: disposer(stopFollowing, () => stopping.abort()),
      };
    };
  },
});
