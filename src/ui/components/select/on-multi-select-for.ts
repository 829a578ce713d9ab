import { type ObservableSet, runInAction } from "mobx";
import type { SelectOption } from "./options.ts";

/** Has a set hold what is selected: `<Select isMulti onChange={onMultiSelectFor(namespaces)} …/>` */
export const onMultiSelectFor =
  <Value>(selected: ObservableSet<Value>) =>
  (options: readonly SelectOption<Value>[]): void =>
    runInAction(() => {
      selected.replace(options.map(({ value }) => value));
    });
