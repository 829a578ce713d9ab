import { readFileSync } from "node:fs";
import { observable, runInAction } from "mobx";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { readFileSyncInjectable } from "#storage/file-system/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { createPersistentStorageInjectable, type PersistentStorageOptions } from "../contracts.ts";

/** A store to try things out on: pages with numbers, and a list of notes. */
export type Notebook = {
  readonly pages?: Readonly<Record<string, number>>;
  readonly notes?: readonly { readonly id: string }[];
};

/** A container of a process that keeps its files in this folder, and reads them by itself. */
export const createProcess = (folder: string, ...features: readonly Feature[]): Container => {
  const di = createContainer("notebook");
  di.permitSideEffects();
  registerFeature(di, ...features);
  substitute(di, platformFactsInjectionToken, { platform: "linux" } as PlatformFacts);
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve(folder));

  return di;
};

/** The reading of files that a window asks main for, which can't be done within one process. */
export const readFileImplementation = implement(
  readFileSyncInjectable,
  () => withTryForResult((path: string) => readFileSync(path, "utf8")) as never,
);

export const openNotebook = async (
  di: Container,
  options: Partial<PersistentStorageOptions> = {},
) => {
  const createPersistentStorage = await di.inject(createPersistentStorageInjectable);
  const notebook = observable.box<Notebook>({}, { deep: false });
  const storage = createPersistentStorage({
    configName: "notebook",
    projectVersion: "1.0.0",
    migrations: {},
    fromStore: (state) => runInAction(() => notebook.set((state.notebook ?? {}) as Notebook)),
    toJSON: () => ({ notebook: notebook.get() }),
    ...options,
  });

  return {
    storage,
    read: () => notebook.get(),
    change: (next: Notebook) => runInAction(() => notebook.set({ ...notebook.get(), ...next })),
  };
};
