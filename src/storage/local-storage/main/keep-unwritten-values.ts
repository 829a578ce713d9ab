/*
 * Keeps in main, by path, the values whose writing has not succeeded, so that they outlast a
 * failed write. The two implementations share one map: writing adds a value and takes it out on
 * success, the other hands out what is left, and the graceful close tries the rest once more.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { writeFileAtomicallyInjectable } from "#storage/file-system/contracts.ts";
import {
  getUnwrittenValuesInjectable,
  type ValueToWrite,
  writeStoredValueInjectable,
} from "../unwritten-values.ts";

export const unwrittenValuesByPathInjectable = getInjectable({
  id: "unwritten-values-by-path",
  instantiate: () => new Map<string, ValueToWrite>(),
});

export const writeStoredValueImplementation = implement(writeStoredValueInjectable, (di) => {
  const valuesByPath = di.inject(unwrittenValuesByPathInjectable);
  const writeFile = di.inject(writeFileAtomicallyInjectable);

  const write = async (path: string, value: ValueToWrite) => {
    valuesByPath.set(path, value);
    const written = await writeFile(path, value.text);

    // Compared by identity: if B comes for the same path while A is being written, the end of A
    // must leave B in the map.
    if (written.isOk && valuesByPath.get(path) === value) {
      valuesByPath.delete(path);
    }

    return written;
  };

  // The disk may have got room since, and there may be no window that tries again.
  di.inject(involveInGracefulCloseOfApplicationInjectionToken)("write-unwritten-values", () =>
    Promise.all([...valuesByPath].map(([path, value]) => write(path, value))),
  );

  return write;
});

export const getUnwrittenValuesImplementation = implement(getUnwrittenValuesInjectable, (di) => {
  const valuesByPath = di.inject(unwrittenValuesByPathInjectable);

  return async () => [...valuesByPath.values()];
});
