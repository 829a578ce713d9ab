import { sumBy } from "es-toolkit";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/** The usage of a container or a node: cores and bytes. */
export type Measurement = {
  readonly labels: Readonly<Record<string, string>>;
  readonly cpu: number;
  readonly memory: number;
};

/** In seconds. */
const minute = 60;
const longest = 3_600;

/** In very large clusters, less time is remembered. */
const mostMeasurements = 100_000;

/** Remembers for an hour what was measured in each minute. */
export const createHistory = () => {
  const minutes = new Map<number, Map<string, Measurement>>();

  const forgetOldest = (now: number) => {
    let count = sumBy([...minutes.values()], ({ size }) => size);

    for (const [time, measured] of minutes) {
      if (time !== now && (time < now - longest || count > mostMeasurements)) {
        minutes.delete(time);
        count -= measured.size;
      }
    }
  };

  return {
    add: (measurements: readonly Measurement[]): void => {
      const now = Math.floor(Date.now() / 1_000 / minute) * minute;
      const measured = getOrInsertWith(minutes, now, () => new Map());

      for (const measurement of measurements) {
        measured.set(Object.values(measurement.labels).join("/"), measurement);
      }

      forgetOldest(now);
    },

    /** By time in seconds, the oldest first. */
    getAll: () =>
      [...minutes].map(
        ([time, measured]) => ({ time, measurements: [...measured.values()] }) as const,
      ),
  };
};

export type Moment = ReturnType<ReturnType<typeof createHistory>["getAll"]>[number];
