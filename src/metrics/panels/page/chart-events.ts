import type { KubeEvent } from "#kube/kinds/event/event.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";

/** Something that happened while the metrics were measured. */
export type ChartEvent = {
  /** In milliseconds since the epoch. */
  readonly time: number;
  readonly text: string;
  readonly isWarning: boolean;
};

export const fromKubeEvents = (events: readonly KubeEvent[]): readonly ChartEvent[] =>
  events.map((event) => ({
    time: Date.parse(event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? ""),
    text: event.reason ?? event.message ?? "",
    isWarning: event.isWarning(),
  }));

/** When the containers of a pod have started and ended: events are forgotten after an hour. */
export const fromContainerStatuses = (pod: Pod | undefined): readonly ChartEvent[] =>
  (pod?.getContainerStatuses() ?? []).flatMap(({ name, state, lastState }) => {
    const ends = [state?.terminated, lastState?.terminated].flatMap((end) =>
      end?.finishedAt
        ? [
            {
              time: Date.parse(end.finishedAt),
              text: `${name} ended: ${end.reason ?? `exit code ${end.exitCode}`}`,
              isWarning: end.exitCode !== 0,
            },
          ]
        : [],
    );
    const start = state?.running?.startedAt;

    return start
      ? [...ends, { time: Date.parse(start), text: `${name} started`, isWarning: false }]
      : ends;
  });
