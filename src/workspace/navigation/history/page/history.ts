/*
 * Keeps the visited places of a window as a list with a pointer to the current one. New visits are
 * added after the pointer, and going back or forward moves the pointer and then runs the item's
 * callback. Two counters, raised while certain work runs, decide whether a visit is recorded,
 * ignored, or just moves the pointer. All tokens provided at the end hand out members of the one
 * object that holds this state.
 */
import { action, computed, observable } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { isNavigationSupersededError } from "#workspace/navigation/contracts.ts";
import {
  addToHistoryInjectionToken,
  canGoBackInjectionToken,
  canGoForwardInjectionToken,
  currentHistoryItemInjectionToken,
  type GoInHistory,
  goBackInjectionToken,
  goForwardInjectionToken,
  type HistoryItem,
  historyItemsInjectionToken,
  returnInHistoryWhileInjectionToken,
  suppressHistoryRecordingWhileInjectionToken,
} from "../contracts.ts";

/** Nobody goes back further. */
const maxItems = 200;

type Direction = -1 | 1;

export const historyInjectable = make("history", (di) => {
  // Shallow, so that items stay the very objects that were added. The position is looked up by
  // identity, which fails if MobX turns them into observable copies.
  const items = observable.array<HistoryItem>([], { deep: false });
  const current = observable.box<HistoryItem | undefined>(undefined, { deep: false });
  const setCurrent = action((item: HistoryItem | undefined) => current.set(item));
  // Counters and not flags, because such work can overlap: recording resumes when the last of it
  // has ended.
  let suppressions = 0;
  let returns = 0;

  // Skips disabled items. With A, B, C, the pointer at C and B disabled, going back searches [A,
  // B] from its end and finds A. Without a current item the index is -1: Math.max then makes the
  // part behind empty, where slice(0, -1) would give nearly the whole list.
  const findNext = (direction: Direction) => {
    const index = items.indexOf(current.get() as HistoryItem);
    const ahead = direction === 1 ? items.slice(index + 1) : items.slice(0, Math.max(index, 0));

    return direction === 1
      ? ahead.find(({ isEnabled }) => isEnabled.get())
      : ahead.findLast(({ isEnabled }) => isEnabled.get());
  };

  const suppressWhile = async <Result>(work: () => Promise<Result>) => {
    suppressions += 1;

    try {
      return await work();
    } finally {
      // Also after a failure, or nothing would be recorded from then on.
      suppressions -= 1;
    }
  };

  const returnWhile = async <Result>(work: () => Promise<Result>) => {
    returns += 1;

    try {
      return await suppressWhile(work);
    } finally {
      returns -= 1;
    }
  };

  const go = (direction: Direction): GoInHistory => {
    const next = computed(() => findNext(direction));

    return async () => {
      const item = asNonReactive(next);

      if (!item) {
        return;
      }

      // Whatever brings the user there finds that it is the current item already.
      const previous = current.get();
      setCurrent(item);

      try {
        await suppressWhile(item.callback);
      } catch (error) {
        if (isNavigationSupersededError(error)) {
          return;
        }

        // Only if the pointer is still where this call put it. If it has moved during the wait,
        // restoring would undo that newer move.
        if (current.get() === item) {
          setCurrent(previous);
        }

        for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
          showError(`Could not return to "${item.description}": ${formatUnknownError(error)}`);
        }
      }
    };
  };

  return {
    items,
    current: computed(() => current.get()),
    suppressWhile,
    returnWhile,
    canGoBack: computed(() => findNext(-1) !== undefined),
    canGoForward: computed(() => findNext(1) !== undefined),
    goBack: go(-1),
    goForward: go(1),

    /** Where the user had come from by going back is no longer ahead of him. */
    add: action((item: HistoryItem) => {
      // Must come before the check of suppressions, since returnWhile raises both counters. The
      // pointer moves to the latest visit with the same description, or stays if there is none,
      // and the list is left alone.
      if (returns > 0) {
        current.set(items.findLast((its) => its.description === item.description) ?? current.get());
      }

      if (suppressions > 0) {
        return;
      }

      // With A, B, C and the pointer at A, adding D gives A, D. Without a current item the index
      // is -1, so the list starts anew with the item. Beyond 200 items the oldest are dropped.
      const index = items.indexOf(current.get() as HistoryItem);
      items.replace([...items.slice(0, index + 1), item].slice(-maxItems));
      current.set(item);
    }),
  };
});

export const addToHistoryInjectable = provide(
  addToHistoryInjectionToken,
  (di) => di.inject(historyInjectable).add,
);

export const historyItemsInjectable = provide(
  historyItemsInjectionToken,
  (di) => di.inject(historyInjectable).items,
);

export const currentHistoryItemInjectable = provide(
  currentHistoryItemInjectionToken,
  (di) => di.inject(historyInjectable).current,
);

export const suppressHistoryRecordingWhileInjectable = provide(
  suppressHistoryRecordingWhileInjectionToken,
  (di) => di.inject(historyInjectable).suppressWhile,
);

export const returnInHistoryWhileInjectable = provide(
  returnInHistoryWhileInjectionToken,
  (di) => di.inject(historyInjectable).returnWhile,
);

export const canGoBackInjectable = provide(
  canGoBackInjectionToken,
  (di) => di.inject(historyInjectable).canGoBack,
);

export const canGoForwardInjectable = provide(
  canGoForwardInjectionToken,
  (di) => di.inject(historyInjectable).canGoForward,
);

export const goBackInjectable = provide(
  goBackInjectionToken,
  (di) => di.inject(historyInjectable).goBack,
);

export const goForwardInjectable = provide(
  goForwardInjectionToken,
  (di) => di.inject(historyInjectable).goForward,
);
