import { readFileSync } from "node:fs";
import { observable, runInAction } from "mobx";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Alias, Factory } from "#core/container/alias.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { readFileSyncInjectable } from "#storage/file-system/contracts.ts";
import { createPersistentStorageInjectable, type PersistentStorageOptions } from "../contracts.ts";

/** A store to try things out on: pages with numbers, and a list of notes. */
export type Notebook = {
  readonly pages?: Readonly<Record<string, number>>;
  readonly notes?: readonly { readonly id: string }[];
};

export const provide = <F extends Factory>(
  di: Container,
  token: Alias<F>,
  instance: ReturnType<F>,
) => {
  if (di.hasRegistrations(token)) {
    di.override(token, () => instance);
  } else {
    di.register(
      getInjectable({
        id: `notebook-${token.id}`,
        injectionToken: token as never,
        instantiate: () => instance,
      }),
    );
  }
};

/** A container of a process that keeps its files in this folder, and reads them by itself. */
export const createProcess = (folder: string, ...features: readonly Feature[]): Container => {
  const di = createContainer("notebook");
  di.permitSideEffects();
  registerFeature(di, ...features);
  provide(di, platformFactsInjectionToken, { platform: "linux" } as PlatformFacts);
  provide(di, directoryForUserDataInjectionToken, Promise.resolve(folder));

  return di;
};

/** What a window asks main for, which can't be done within one process. */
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
