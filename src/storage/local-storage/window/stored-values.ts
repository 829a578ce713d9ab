import type { IObservableValue } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { createOnceCell } from "#core/utilities/promises/once-cell.ts";

/** What is stored for one feature. */
export type StoredValues = {
  readonly valuesByKey: Map<string, unknown>;
  /** The keys whose values are yet to be written. */
  readonly unwrittenKeys: Set<string>;
  /** What was made of the values. */
  readonly arraysByKey: Map<string, unknown>;
};

export const createStoredValues = (): StoredValues => ({
  valuesByKey: new Map(),
  unwrittenKeys: new Set(),
  arraysByKey: new Map(),
});

export type LocalStorage = {
  readonly storedValuesByFeature: Map<string, StoredValues>;
  /** Whether something has changed since all was last written. */
  readonly hasChanged: IObservableValue<boolean>;
  /** The path of the file of a feature's key. */
  readonly getPath: (featureId: string, storageKey: string) => string;
};

/** What is stored, once it is loaded. */
export const localStorageInjectable = getInjectable({
  id: "local-storage",
  tags: [applicationWindowOnly],
  instantiate: () => createOnceCell<LocalStorage>("local-storage"),
});
