import { dirname, resolve } from "node:path";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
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
  untilFilesAreWrittenInjectable,
  writeFileAtomicallyIfChangedInjectable,
  writeFileAtomicallyInjectable,
} from "../contracts.ts";
import { fsInjectable } from "./contracts.ts";
import { createOrder } from "./in-order.ts";
import { removeLeftovers } from "./temporary-files.ts";
import { writeAtomically } from "./write-atomically.ts";

/** The paths of the files that are being written. */
export const pathsByWriteInjectable = getInjectable({
  id: "paths-by-write",
  instantiate: () => new Map<Promise<unknown>, string>(),
});

/** Gives a function that lets the close of the application wait for a write. It must not reject. */
const getFinishBeforeClose = (di: Di) => {
  const pathsByWrite = di.inject(pathsByWriteInjectable);
  const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

  return <Outcome>(path: string, writing: Promise<Outcome>) => {
    pathsByWrite.set(writing, path);
    const withdraw = involveInGracefulClose(`write-file(${path})`, () => writing);
    void writing.then(() => {
      pathsByWrite.delete(writing);
      withdraw();
    });

    return writing;
  };
};

export const untilFilesAreWrittenImplementation = implement(
  untilFilesAreWrittenInjectable,
  (di) => {
    const pathsByWrite = di.inject(pathsByWriteInjectable);

    return async (folder) => {
      const writes = [...pathsByWrite].filter(([, path]) => path.startsWith(folder));
      await Promise.all(writes.map(([writing]) => writing));
    };
  },
);

export const writeFileAtomicallyImplementation = implement(writeFileAtomicallyInjectable, (di) => {
  const fs = di.inject(fsInjectable);
  const finishBeforeClose = getFinishBeforeClose(di);
  const write = withTryForResult(writeAtomically);
  const inOrder = createOrder();
  const tidyFolders = new Set<string>();

  /** What crashes have left is looked for once in each folder that is written to. */
  const tidy = async (folder: string) => {
    if (!tidyFolders.has(folder)) {
      tidyFolders.add(folder);
      await removeLeftovers(fs, folder);
    }
  };

  return (path, content, options) => {
    const writing = inOrder(
      resolve(path),
      () => write(fs, path, content, options) as Promise<FileResult>,
    );
    // Other processes tidy up too.
    writing.then(() => tidy(dirname(path))).catch(noop);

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
    const inOrder = createOrder();

    return (path, content, { signal, ...options } = {}) => {
      const writing = inOrder(path, async () => {
        const existing = await readFile(path, { signal });

        if (!existing.isOk && isAbortError(existing.error)) {
          return existing;
        }

        const isSame = existing.isOk && existing.value === content;

        const isDone =
          isSame && (options.mode === undefined || (await changeMode(path, options.mode)).isOk);

        return isDone ? result.ok() : writeFile(path, content, options);
      });

      return finishBeforeClose(path, writing);
    };
  },
);
