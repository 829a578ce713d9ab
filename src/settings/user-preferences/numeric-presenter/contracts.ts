import { type IComputedValue, type IObservableValue, observable, runInAction } from "mobx";
import type { Injectable } from "#core/container/alias.ts";
import { getInjectable } from "#core/container/injectable.ts";

/** The state of a number field while the user types. The preference changes only with `commit`. */
export type NumericPreferencePresenter = {
  readonly min: number;
  readonly value: Pick<IComputedValue<string>, "get">;
  readonly set: (text: string) => void;
  /** Takes a number within the bounds, and shows the current one again in place of anything else. */
  readonly commit: () => void;
};

/**
 * Puts a number field before a preference:
 *
 *     export const tabSizePresenterInjectable = getNumericPreferencePresenterInjectable({
 *       id: "tab-size-presenter",
 *       preferenceInjectable: editorTabSizeInjectable,
 *       min: 1,
 *       round: true,
 *     });
 */
export const getNumericPreferencePresenterInjectable = ({
  id,
  preferenceInjectable,
  min,
  max = Number.MAX_SAFE_INTEGER,
  round = false,
}: {
  readonly id: string;
  readonly preferenceInjectable: Injectable<() => IObservableValue<number>>;
  readonly min: number;
  readonly max?: number;
  readonly round?: boolean;
}) =>
  getInjectable({
    id,
    instantiate: (di): NumericPreferencePresenter => {
      const preference = di.inject(preferenceInjectable);
      const typed = observable.box<string | undefined>();

      return {
        min,
        // What isn't being typed follows the preference, which other windows change too.
        value: { get: () => typed.get() ?? String(preference.get()) },
        set: (text) => runInAction(() => typed.set(text)),
        commit: () =>
          runInAction(() => {
            const text = typed.get()?.trim();
            const number = Number(text);

            if (text && number >= min && number <= max) {
              preference.set(round ? Math.round(number) : number);
            }

            typed.set(undefined);
          }),
      };
    },
  });
