import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { PersistentStorageOptions } from "./contracts.ts";
import { createFileModel } from "./file-model.ts";
import { getConfigurationFileModelInjectable, startSyncingInjectionToken } from "./sides.ts";

/** An empty file that nobody else sees. */
export const getFileModelForTests = (path: string, options: PersistentStorageOptions) =>
  createFileModel({ ...options, path, content: {}, write: noop });

/** The substitutes for a process of which only the store's owner is tried out. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(
      getConfigurationFileModelInjectable,
      () => () => getFileModelForTests,
    ),
    registerDefaultTestDouble(startSyncingInjectionToken, () => () => () => noop),
  ],
});
