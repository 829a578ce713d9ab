import { make } from "#core/container/injectable.ts";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { globalDisposers } from "./contracts.ts";

/** What the close of the application has to do. */
export type WorkItem = { readonly workId: string; readonly disposer: Disposer };

type DisposerState = {
  readonly add: (item: WorkItem) => unknown;
  readonly delete: (item: WorkItem) => unknown;
  readonly values: () => Iterable<WorkItem>;
};

export const disposerStateInjectable = make(
  "disposer-state",
  (): DisposerState => new Set<WorkItem>(),
);

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(disposerStateInjectable, () => {
      const items = new Set<WorkItem>();

      return {
        add: (item) => {
          items.add(item);
          globalDisposers.add(item.disposer);
        },
        delete: (item) => {
          items.delete(item);
          globalDisposers.delete(item.disposer);
        },
        values: () => items.values(),
      };
    }),
  ],
});
