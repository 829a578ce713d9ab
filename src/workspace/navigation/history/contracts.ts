import type { IComputedValue, IObservableArray } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";

// Where the user has been in a window, for going back and forward. Each window has a history of its own.

export type HistoryItem = {
  /** Brings the user back there. */
  readonly callback: () => Promise<unknown>;
  /** Going back and forward skip what can't be returned to. */
  readonly isEnabled: Reactive<boolean>;
  /** The same for every visit to a place. */
  readonly description: string;
};

/** The item becomes the current one. Nothing is recorded while that is suppressed. */
export const addToHistoryInjectionToken = getInjectionToken2<() => (item: HistoryItem) => void>({
  id: "add-to-history",
  cardinality: "one",
})();

/** All items, those ahead of the current one included. */
export const historyItemsInjectionToken = getInjectionToken2<() => IObservableArray<HistoryItem>>({
  id: "history-items",
  cardinality: "one",
})();

export const currentHistoryItemInjectionToken = getInjectionToken2<
  () => IComputedValue<HistoryItem | undefined>
>({ id: "current-history-item", cardinality: "one" })();

/** Nothing that is added while the work runs is recorded. */
export const suppressHistoryRecordingWhileInjectionToken = getInjectionToken2<
  () => <Result>(work: () => Promise<Result>) => Promise<Result>
>({ id: "suppress-history-recording-while", cardinality: "one" })();

/**
 * The same for work that shows the user another item in the place of one that he has closed. Going back then starts
 * from the one that he sees.
 */
export const returnInHistoryWhileInjectionToken = getInjectionToken2<
  () => <Result>(work: () => Promise<Result>) => Promise<Result>
>({ id: "return-in-history-while", cardinality: "one" })();

export const canGoBackInjectionToken = getInjectionToken2<() => IComputedValue<boolean>>({
  id: "can-go-back",
  cardinality: "one",
})();

export const canGoForwardInjectionToken = getInjectionToken2<() => IComputedValue<boolean>>({
  id: "can-go-forward",
  cardinality: "one",
})();

export type GoingOrigin = "click" | "keyboard-shortcut" | "mouse-shortcut";

/** Goes to the nearest item that can be returned to, or nowhere. */
export type GoInHistory = (origin: GoingOrigin) => Promise<void>;

export const goBackInjectionToken = getInjectionToken2<() => GoInHistory>({
  id: "go-back",
  cardinality: "one",
})();

export const goForwardInjectionToken = getInjectionToken2<() => GoInHistory>({
  id: "go-forward",
  cardinality: "one",
})();
