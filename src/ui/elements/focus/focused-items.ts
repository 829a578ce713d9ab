/*
 * Keeps two records for each focusable context: which item has the focus, and which elements stand
 * for each item. Nothing here connects them: focusing an item only looks up its element and calls
 * focus on it, and the record of the focused item has to be set by whoever holds the state.
 */
import { observable } from "mobx";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getOrInsert } from "#core/utilities/collections/maps.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { getStatePerContext } from "../per-context.ts";
import type { FocusableContext } from "./focusable-contexts.ts";

/** The item whose element has the focus, for each context. */
export const focusableItemStateInjectable = make("focusable-item-state", () =>
  getStatePerContext((_: FocusableContext) => observable.box<unknown>(undefined, { deep: false })),
);

/** `di.inject(itemBeingFocusedInjectionToken)(context).get()` */
export const itemBeingFocusedInjectionToken =
  getServiceInjectionToken<(context: FocusableContext) => Reactive<unknown>>("item-being-focused");

/**
 * Hands out the very box that holds the state, typed as something to read. The box is not deep, so
 * an item comes back as the same object that was put in.
 */
export const itemBeingFocusedInjectable = provide(itemBeingFocusedInjectionToken, (di) =>
  di.inject(focusableItemStateInjectable),
);

/** The elements of each context by the item that they stand for, the first rendered first. */
export const focusableElementsInjectable = make("html-elements-by-focusable-map", () => {
  const getElements = getStatePerContext(
    (_: FocusableContext) => new Map<unknown, Set<HTMLElement>>(),
  );

  return {
    add: (context: FocusableContext, item: unknown, element: HTMLElement) => {
      const elementsByItem = getElements(context);
      // One item may be drawn in several places at once, so each item has a set of elements.
      const elements = getOrInsert(elementsByItem, item, new Set());
      elements.add(element);

      return () => {
        elements.delete(element);

        // An item without elements is dropped, so the map does not hold on to items that are no
        // longer drawn.
        if (elements.size === 0) {
          elementsByItem.delete(item);
        }
      };
    },
    // A Set keeps the order of insertion: with A added before B, this gives A, and B once A has
    // been removed.
    getFirst: (context: FocusableContext, item: unknown): HTMLElement | undefined =>
      getElements(context).get(item)?.values().next().value,
  };
});

/** `di.inject(doFocusForInjectionToken)(context)(item)` focuses the item's element, if there is one. */
export const doFocusForInjectionToken = getServiceInjectionToken<
  (context: FocusableContext) => (item: unknown) => void
>("do-focus-for-injection-token");

export const doFocusForInjectable = getInjectable({
  id: "do-focus-for",
  injectionToken: doFocusForInjectionToken,
  instantiate: (di) => {
    const { getFirst } = di.inject(focusableElementsInjectable);

    // Looks the element up at the time of the call, so one rendered after the function was handed
    // out is found too.
    return (context) => (item) => getFirst(context, item)?.focus();
  },
});
