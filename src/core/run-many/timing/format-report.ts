/*
 * Builds the log text for one finished run from outcomes that were measured elsewhere. A
 * successful run gets rows of name and time, while a failed one gets the status of each runnable
 * in front.
 */
import { getTableWithEqualColumnWidths } from "#core/utilities/texts/text-table.ts";
import type { TimingOutcome } from "./with-timing.ts";

type TimedRunnable = {
  readonly id: string;
  /** Nothing for one that has not finished. */
  readonly outcome: TimingOutcome | undefined;
};

const statusOf = ({ outcome }: TimedRunnable) => {
  if (!outcome) {
    return "PENDING";
  }

  return outcome.resolved ? "RESOLVED" : "REJECTED";
};

/** A run and its runnables, the slowest first, as a text for the log. */
export const formatReport = ({
  tokenId,
  run,
  runnables,
}: {
  readonly tokenId: string;
  readonly run: TimingOutcome;
  readonly runnables: readonly TimedRunnable[];
}): string => {
  // One without an outcome counts as 0, so it sorts to the end and reads "0 ms" in a successful
  // run.
  const getElapsedMs = ({ outcome }: TimedRunnable) => outcome?.elapsedMs ?? 0;

  const rows = runnables
    .toSorted((one, other) => getElapsedMs(other) - getElapsedMs(one))
    .map((runnable) => {
      const time = `${getElapsedMs(runnable)} ms`;

      if (run.resolved) {
        return [`- ${runnable.id}`, time];
      }

      // A pending runnable gets no time here, so its row has two cells where the others have
      // three.
      return [`- (${statusOf(runnable)})`, runnable.id, ...(runnable.outcome ? [time] : [])];
    });

  return [
    `Running runnables for "${tokenId}" ${run.resolved ? "took" : "failed in"} ${run.elapsedMs} ms.`,
    "",
    "Individual runnables took:",
    getTableWithEqualColumnWidths(rows),
  ].join("\n");
};
