import {
  getSharedFunction,
  getSynchronousSharedFunction,
} from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

/**
 * Puts a window's journal on the disk before the window goes on. It is written many times during a start, so
 * nobody waits until it would survive a power cut.
 */
export const writeJournalSyncInjectable = getSynchronousSharedFunction<
  (path: string, content: string) => Result<unknown>
>("write-activity-journal-sync");

/** The same for a page that goes, and can't wait any more. */
export const writeJournalInjectable =
  getSharedFunction<(path: string, content: string) => Promise<Result<unknown>>>(
    "write-activity-journal",
  );
