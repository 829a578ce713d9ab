import { type ObservableSet, runInAction } from "mobx";
import type { SelectOption } from "./options.ts";

/** Keeps what is selected in a set: `<Select isMulti onChange={onMultiSelectFor(namespaces)} …/>` */
export const onMultiSelectFor =
  <Value>(selected: ObservableSet<Value>) =>
  (options: readonly SelectOption<Value>[]): void =>
    runInAction(() => {
      selected.replace(options.map(({ value }) => value));
    });
