/*
 * Declares the details of a limit range, which consist of a single section that holds the table of
 * its limits.
 */
import { LimitRange } from "#kube/kinds/limit-range/limit-range.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { LimitsTable } from "./limits-table.tsx";

export const limitRangeDetailsInjectable = getKindDetails(LimitRange, {
  sections: [{ title: "Limits", orderNumber: 10, Component: LimitsTable }],
});
