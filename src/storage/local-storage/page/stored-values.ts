import type { ObservableMap } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { createOnceCell } from "#core/utilities/promises/once-cell.ts";

type Key = { readonly featureId: string; readonly storageKey: string };

/** The stored values, by the paths of the files. */
export type LocalStorage = {
  readonly getPath: (featureId: string, storageKey: string) => string;
  /** Without those of files that could not be read. */
  readonly valuesByPath: Map<string, unknown>;
  /** Whose values they are that the files don't hold yet. */
  readonly unwritten: ObservableMap<string, Key>;
};

/** The stored values, once they are loaded. */
export const localStorageInjectable = getInjectable({
  id: "local-storage",
  tags: [applicationWindowOnly],
  instantiate: () => createOnceCell<LocalStorage>("local-storage"),
});
