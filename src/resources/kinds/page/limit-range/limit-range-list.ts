/*
 * Declares the list of limit ranges with no columns of its own, from their table kind, class and
 * store, and exports its table id and column token.
 */
import { LimitRange, limitRangeStoreInjectionToken } from "#kube/kinds/limit-range/limit-range.ts";
import { limitRangesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const limitRangeBunch = getKindList({
  id: limitRangesTableKind,
  kindClass: LimitRange,
  storeInjectionToken: limitRangeStoreInjectionToken,
  columns: [],
});

export const limitRangeTableId = limitRangeBunch.kind;
export const limitRangeColumnInjectionToken = limitRangeBunch.contributables.columnInjectionToken;
