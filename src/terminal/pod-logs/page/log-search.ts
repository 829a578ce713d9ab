import { action, computed, type IComputedValue, observable } from "mobx";
import type { LogLine } from "../contracts.ts";
import { createItemValues } from "../item-values.ts";
import { countMatches, toPattern } from "../search-lines.ts";
import { toPlainText } from "../text-widths.ts";

/** One of the places where the search text was found. */
type ActiveMatch = { readonly line: LogLine; readonly indexInLine: number };

export type LogSearchModel = ReturnType<typeof createLogSearch>;

/** Searches the lines of a log while they come, and filters them if the user wants to see nothing else. */
export const createLogSearch = (allLines: IComputedValue<readonly LogLine[]>) => {
  const text = observable.box("");
  const strictCase = observable.box(false);
  const regExp = observable.box(false);
  const isFilter = observable.box(false);
  const active = observable.box<ActiveMatch | undefined>(undefined, { deep: false });

  const pattern = computed(() =>
    toPattern({ text: text.get(), strictCase: strictCase.get(), regExp: regExp.get() }),
  );

  const getCounts = computed(() => {
    const current = pattern.get();

    return (
      current &&
      createItemValues((line: LogLine) => countMatches(toPlainText(line.content), current))
    );
  });

  /** How often the text is found in each line. */
  const counts = computed(() => getCounts.get()?.(allLines.get()));

  const lines = computed(() =>
    isFilter.get() && pattern.get()
      ? allLines.get().filter((_, index) => counts.get()?.[index])
      : allLines.get(),
  );

  const resultCount = computed(() => (counts.get() ?? []).reduce((sum, count) => sum + count, 0));

  const activeIndex = computed(() => {
    const match = active.get();
    const index = match && pattern.get() ? allLines.get().indexOf(match.line) : -1;

    return match && index !== -1
      ? (counts.get() ?? []).slice(0, index).reduce((sum, count) => sum + count, 0) +
          match.indexInLine
      : undefined;
  });

  const findMatch = (wanted: number): ActiveMatch | undefined => {
    let passed = 0;

    for (const [index, count] of (counts.get() ?? []).entries()) {
      if (passed + count > wanted) {
        return { line: allLines.get()[index] as LogLine, indexInLine: wanted - passed };
      }

      passed += count;
    }

    return undefined;
  };

  return {
    text,
    strictCase,
    regExp,
    isFilter,
    pattern,
    lines,
    resultCount,
    activeIndex,
    active: computed(() => active.get()),

    /** Goes on to the next place or back, and round at the ends. The first is the latest one. */
    go: action((step: 1 | -1) => {
      const count = resultCount.get();
      const index = activeIndex.get();

      active.set(
        count === 0
          ? undefined
          : findMatch(((index ?? (step === 1 ? -1 : 0)) + step + count) % count),
      );
    }),
  };
};
