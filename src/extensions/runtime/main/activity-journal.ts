import { dirname } from "node:path";
import type { Di } from "#core/container/di.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { fsInjectable } from "#storage/file-system/main/contracts.ts";
import { writeJournalInjectable, writeJournalSyncInjectable } from "../activity-journal.ts";

const getWrite = (di: Di) => {
  const fs = di.inject(fsInjectable);

  return withTryForResult((path: string, content: string) => {
    fs.mkdirSync(dirname(path), { recursive: true });
    fs.writeFileSync(path, content);
  });
};

export const writeJournalSyncImplementation = implement(writeJournalSyncInjectable, getWrite);

export const writeJournalImplementation = implement(writeJournalInjectable, (di) => {
  const write = getWrite(di);

  return async (path, content) => write(path, content);
});
