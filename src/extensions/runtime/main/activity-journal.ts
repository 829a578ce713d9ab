/*
 * Writes journals to the disk, either synchronously or behind a promise. Both ways share one map
 * that remembers, by path, the page and sequence taken last, so a late write can't replace a newer
 * journal.
 */
import { dirname } from "node:path";
import type { Di } from "#core/container/di.ts";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { fsInjectable } from "#storage/file-system/main/contracts.ts";
import {
  type JournalToWrite,
  writeJournalInjectable,
  writeJournalSyncInjectable,
} from "../activity-journal.ts";

export const latestJournalsInjectable = make(
  "latest-activity-journals",
  () => new Map<string, Pick<JournalToWrite, "page" | "sequence">>(),
);

const getWrite = (di: Di) => {
  const fs = di.inject(fsInjectable);
  const latest = di.inject(latestJournalsInjectable);

  return withTryForResult(({ path, content, page, sequence }: JournalToWrite) => {
    const written = latest.get(path);

    // If sequence 4 arrives after 5 of the same page, it is dropped. Each page counts from 0, so
    // sequences of different pages can't be compared and another page's journal goes through.
    if (written?.page === page && written.sequence > sequence) {
      return;
    }

    latest.set(path, { page, sequence });
    fs.mkdirSync(dirname(path), { recursive: true });
    fs.writeFileSync(path, content);
  });
};

export const writeJournalSyncImplementation = implement(writeJournalSyncInjectable, getWrite);

export const writeJournalImplementation = implement(writeJournalInjectable, (di) => {
  const write = getWrite(di);

  return async (journal) => write(journal);
});
