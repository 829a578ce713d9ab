/*
 * Makes the atomic writes available for injection: one that blocks, one that doesn't, and one that
 * first reads the file and writes only what differs. The last hands its writes to the second. Both
 * asynchronous ones pass through an order by path and let the closing application wait for them,
 * and direct writes also start a search of the folder for leftovers.
 */
import { dirname, resolve } from "node:path";
import type { Di } from "#core/container/di.ts";
import { make } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  changeModeInjectable,
  type FileResult,
  readFileAtomicallyInjectable,
  writeFileAtomicallyIfChangedInjectable,
  writeFileAtomicallyInjectable,
  writeFileSyncInjectable,
} from "../contracts.ts";
import { fsInjectable } from "./contracts.ts";
import { implementByFs } from "./implement-by-fs.ts";
import { createOrder } from "./in-order.ts";
import { removeLeftovers } from "./temporary-files.ts";
import { writeAtomically, writeAtomicallySync } from "./write-atomically.ts";

/** Gives a function that lets the close of the application wait for a write. It must not reject. */
const getFinishBeforeClose = (di: Di) => {
  const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

  return <Outcome>(path: string, writing: Promise<Outcome>) => {
    const withdraw = involveInGracefulClose(`write-file(${path})`, () => writing);
    // Ended writes are withdrawn, so they don't pile up. A rejection would skip this, leave the
    // entry in place and go unhandled.
    void writing.then(withdraw);

    return writing;
  };
};

/** A search for what crashes have left, once in each folder that is written to. */
export const tidyFolderInjectable = make("tidy-folder", (di) => {
  const fs = di.inject(fsInjectable);
  const tidyFolders = new Set<string>();

  return (folder: string) => {
    if (!tidyFolders.has(folder)) {
      // Noted before the search has ended, so that a second write in the meantime doesn't start
      // another. A failed search isn't repeated either.
      tidyFolders.add(folder);
      // Other processes tidy up too.
      removeLeftovers(fs, folder).catch(noop);
    }
  };
});

export const writeFileSyncImplementation = implementByFs(writeFileSyncInjectable, (fs, di) => {
  const tidyFolder = di.inject(tidyFolderInjectable);

  return (path, content) => {
    writeAtomicallySync(fs, path, content);
    tidyFolder(dirname(path));
  };
});

export const writeFileAtomicallyImplementation = implement(writeFileAtomicallyInjectable, (di) => {
  const fs = di.inject(fsInjectable);
  const tidyFolder = di.inject(tidyFolderInjectable);
  const finishBeforeClose = getFinishBeforeClose(di);
  const write = withTryForResult(writeAtomically);
  const inOrder = createOrder();

  return (path, content, options) => {
    const writing = inOrder(
      resolve(path),
      () => write(fs, path, content, options) as Promise<FileResult>,
    );
    // Only after the write, which may have to create the folder: an earlier search would find
    // none, and the folder would still count as tidied.
    void writing.then(() => tidyFolder(dirname(path)));

    return finishBeforeClose(path, writing);
  };
});

export const writeFileAtomicallyIfChangedImplementation = implement(
  writeFileAtomicallyIfChangedInjectable,
  (di) => {
    const readFile = di.inject(readFileAtomicallyInjectable);
    const writeFile = di.inject(writeFileAtomicallyInjectable);
    const changeMode = di.inject(changeModeInjectable);
    const finishBeforeClose = getFinishBeforeClose(di);
    // Separate from the order inside `writeFile`, which is called from within a task of this one.
    // If they shared one, the inner write could wait for the very task that awaits it.
    const inOrder = createOrder();

    return (path, content, { signal, ...options } = {}) => {
      const writing = inOrder(path, async () => {
        const existing = await readFile(path, { signal });

        // An aborted read ends here with nothing written. Any other failure, such as a missing
        // file, counts as a difference and leads to a write.
        if (!existing.isOk && isAbortError(existing.error)) {
          return existing;
        }

        const isSame = existing.isOk && existing.value === content;

        // The same content may still need another mode. If changing that fails, the file is
        // written anew with the mode in its options.
        const isDone =
          isSame && (options.mode === undefined || (await changeMode(path, options.mode)).isOk);

        return isDone ? result.ok() : writeFile(path, content, options);
      });

      return finishBeforeClose(path, writing);
    };
  },
);
