/*
 * Declares the list and the details of limit ranges from one kind bunch. The list adds no columns
 * of its own, while the details show the limits as a table.
 */
import { limitRangeKindBunch } from "#kube/kinds/limit-range/limit-range.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { LimitsTable } from "./limits-table.tsx";

export const limitRangeBunch = getKindList(limitRangeKindBunch, {
  columns: [],
});

/**
 * The list's kind is exported twice, as table id and as table kind.
 */
export const {
  kind: limitRangeTableId,
  kind: limitRangesTableKind,
  columnInjectionToken: limitRangeColumnInjectionToken,
  showTabBunch: showLimitRangesTabBunch,
  showTabInjectionToken: showLimitRangesTabInjectionToken,
  navigationTargetKind: limitRangesNavigationTargetKind,
  navigateToInjectionToken: navigateToLimitRangesInjectionToken,
} = limitRangeBunch;

export const limitRangeDetailsInjectable = getKindDetails(limitRangeKindBunch, {
  sections: [{ title: "Limits", orderNumber: 10, Component: LimitsTable }],
});
