import { make } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** A piece of work that the close of the application has to do. */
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
