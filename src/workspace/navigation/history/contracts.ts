import type { IComputedValue, IObservableArray } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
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
export const addToHistoryInjectionToken =
  getServiceInjectionToken<(item: HistoryItem) => void>("add-to-history");

/** All items, those ahead of the current one included. */
export const historyItemsInjectionToken =
  getServiceInjectionToken<IObservableArray<HistoryItem>>("history-items");

export const currentHistoryItemInjectionToken =
  getServiceInjectionToken<IComputedValue<HistoryItem | undefined>>("current-history-item");

/** Nothing that is added while the work runs is recorded. */
export const suppressHistoryRecordingWhileInjectionToken = getServiceInjectionToken<
  <Result>(work: () => Promise<Result>) => Promise<Result>
>("suppress-history-recording-while");

/**
 * The same for work that shows the user another item in the place of one that he has closed. Going back then starts
 * from the one that he sees.
 */
export const returnInHistoryWhileInjectionToken =
  getServiceInjectionToken<<Result>(work: () => Promise<Result>) => Promise<Result>>(
    "return-in-history-while",
  );

export const canGoBackInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("can-go-back");

export const canGoForwardInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("can-go-forward");

export type GoingOrigin = "click" | "keyboard-shortcut" | "mouse-shortcut";

/** Goes to the nearest item that can be returned to, or nowhere. */
export type GoInHistory = (origin: GoingOrigin) => Promise<void>;

export const goBackInjectionToken = getServiceInjectionToken<GoInHistory>("go-back");

export const goForwardInjectionToken = getServiceInjectionToken<GoInHistory>("go-forward");
