/*
 * Turns visited places into history items that can bring the user back. Each item looks its target
 * up by kind when needed, so it is disabled while the kind is missing and works again when it
 * returns. A weak map from item to place lets a new visit be compared with the current item, which
 * keeps repeated visits out.
 */
import { isEqual, isPlainObject, omitBy } from "es-toolkit";
import { computed } from "mobx";
import { make } from "#core/container/injectable.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import {
  addToHistoryInjectionToken,
  currentHistoryItemInjectionToken,
  type HistoryItem,
} from "#workspace/navigation/history/contracts.ts";
import { navigationTargetInjectionToken, performNavigationInjectionToken } from "../contracts.ts";

type DescribedPlace = { readonly place: Place; readonly description: string };

export const recordVisitInjectable = make("record-visit", (di) => {
  const addToHistory = di.inject(addToHistoryInjectionToken);
  const currentItem = di.inject(currentHistoryItemInjectionToken);
  const placeOfItem = new WeakMap<HistoryItem, Place>();

  // Items that were added to the history elsewhere have no place in the map, so they never match.
  const isAt = (place: Place) => {
    const item = asNonReactive(currentItem);
    const placeOfCurrent = item && placeOfItem.get(item);

    return placeOfCurrent !== undefined && isSamePlace(placeOfCurrent, place);
  };

  const add = ({ place, description }: DescribedPlace) => {
    const { kind, params } = place;
    // A kind can leave with its feature, and come back.
    const target = di.inject(computedInjectMaybeInjectionToken)(
      navigationTargetInjectionToken.for(kind),
    );

    const item: HistoryItem = {
      description,
      isEnabled: computed(() => {
        const current = target.get();

        // A target that says nothing about being reachable counts as reachable.
        return current !== undefined && (current.isReachable?.(params).get() ?? true);
      }),
      callback: async () => {
        const current = asNonReactive(target);

        if (current) {
          await di.inject(performNavigationInjectionToken)({ kind, params, target: current });
        }
      },
    };

    placeOfItem.set(item, place);
    addToHistory(item);
  };

  /** Adds where the user has come to, after the place of the same kind that he was shown before. */
  return ({
    placeBefore,
    ...visited
  }: DescribedPlace & { readonly placeBefore: DescribedPlace | false }) => {
    if (isAt(visited.place)) {
      return;
    }

    // If "a" was recorded without a filter and the user has since set one, going on to "b" first
    // adds "a" with its filter, then "b".
    if (placeBefore && !isSamePlace(placeBefore.place, visited.place) && !isAt(placeBefore.place)) {
      add(placeBefore);
    }

    add(visited);
  };
});

const isSamePlace = (one: Place, other: Place) =>
  one.kind === other.kind && isEqual(withoutUnset(one.params), withoutUnset(other.params));

/**
 * Makes { cluster: "a", filter: undefined } equal to { cluster: "a" }. Only the top level is
 * stripped.
 */
const withoutUnset = (params: unknown) =>
  isPlainObject(params) ? omitBy(params, (value) => value === undefined) : params;
