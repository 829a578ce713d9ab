/*
 * Collects the rows of one opened menu from its contributors, who may answer at once, by a promise
 * or with a reactive value. Each contribution is called once and its answer kept in a box, and two
 * computed values read these boxes: the rows to show, and whether everybody has answered. A
 * failing contributor is logged and counts as having answered with no rows, so it can't keep the
 * menu waiting.
 */
import { computed, type IComputedValue, observable, runInAction, untracked } from "mobx";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  type MaybeReactive,
  maybeGet,
  withoutLaterOnes,
} from "#core/utilities/reactive/reactive.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import {
  type DropDownMenuAnswer,
  type DropDownMenuItem,
  type DropDownMenuKind,
  dropDownMenuItemInjectionToken,
} from "./contracts.ts";

type Item = DropDownMenuItem<unknown>;
type Answer = MaybeReactive<Item | readonly Item[]>;

export type DropDownMenuItems = {
  /** Those to be shown now, in their order. */
  readonly items: IComputedValue<readonly Item[]>;
  /**
   * Tells only that the answers are there. A settled answer may still be empty, or reactive and
   * change later.
   */
  readonly allSettled: IComputedValue<boolean>;
  /** Leaves out who joins from now on, and would move the rows away from under the mouse. */
  readonly keepContributors: () => void;
};

/** Asks everybody who contributes to a menu, once for each time it opens. */
export const dropDownMenuItemsInjectable = make("drop-down-menu-items", (di) => {
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);

  // Returns at once with a box that holds undefined until the answer is in. An immediate answer is
  // set before anybody can observe the box.
  const ask = (contribution: DropDownMenuAnswer<unknown>, data: unknown) => {
    // Kept shallow, so that MobX leaves the items and reactive values inside as they were given.
    const answer = observable.box<Answer | undefined>(undefined, { deep: false });
    const settle = (settled: Answer) => runInAction(() => answer.set(settled));

    const leaveOut = (error: unknown) => {
      logWarning(`Not showing a drop-down menu item due to an error: ${formatUnknownError(error)}`);
      settle([]);
    };

    try {
      // This runs while a computed value is being evaluated. Without untracked, whatever the
      // contribution reads would become a dependency of the whole list.
      const given = untracked(() => contribution(data));

      if (isPromiseLike(given)) {
        given.then(settle, leaveOut);
      } else {
        settle(given);
      }
    } catch (error) {
      leaveOut(error);
    }

    return answer;
  };

  return (kind: DropDownMenuKind<unknown>, data: unknown): DropDownMenuItems => {
    const all = computedInjectMany(dropDownMenuItemInjectionToken.for(kind));
    const contributions = observable.box<IComputedValue<readonly DropDownMenuAnswer<unknown>[]>>(
      all,
      {
        deep: false,
      },
    );
    // Shared by both computed values, so a contribution met again gets its first box back and is
    // not called a second time.
    const answers = new WeakMap<object, ReturnType<typeof ask>>();

    // Calls contributions lazily, when a computed value is first read. Answers of a, [b, c] and
    // undefined give the rows a, b and c, while allSettled stays false because of the third.
    const getAnswers = () =>
      contributions
        .get()
        .get()
        .map((contribution) =>
          getOrInsertWith(answers, contribution, () => ask(contribution, data)).get(),
        );

    return {
      items: computed(() =>
        orderByOrderNumber(
          getAnswers()
            .flatMap((answer) => maybeGet(answer) ?? [])
            .filter(isVisible),
        ),
      ),
      allSettled: computed(() => getAnswers().every((answer) => answer !== undefined)),
      keepContributors: () => runInAction(() => contributions.set(withoutLaterOnes(all))),
    };
  };
});
