import {
  getSharedFunction,
  getSynchronousSharedFunction,
} from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

/** A journal as it is to stand on the disk. */
export type JournalToWrite = {
  readonly path: string;
  readonly content: string;
  /** Tells the page from those before it. */
  readonly page: number;
  /** Counts up. What arrives after a later one is dropped: the two ways to main differ in speed. */
  readonly sequence: number;
};

/**
 * Lets the window go on only once the journal is on the disk. Nobody waits until it would survive a power cut.
 */
export const writeJournalSyncInjectable = getSynchronousSharedFunction<
  (journal: JournalToWrite) => Result<unknown>
>("write-activity-journal-sync");

export const writeJournalInjectable =
  getSharedFunction<(journal: JournalToWrite) => Promise<Result<unknown>>>(
    "write-activity-journal",
  );
