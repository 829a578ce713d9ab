/*
 * Declares the list and the details of leases from one kind bunch, and exports the tokens of the
 * list under names for this kind. Both views read the holder and renewal time straight from the
 * spec.
 */
import { type Lease, leaseKindBunch } from "#kube/kinds/lease/lease.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getTimeColumn } from "#resources/lists/page/value-columns.tsx";

export const leaseBunch = getKindList(leaseKindBunch, {
  columns: [
    ["Holder", 320, (lease) => lease.spec.holderIdentity],
    getTimeColumn("Renewed", (lease: Lease) => lease.spec.renewTime),
  ],
});

/**
 * Table id and table kind are one value under two names.
 */
export const {
  kind: leaseTableId,
  kind: leasesTableKind,
  columnInjectionToken: leaseColumnInjectionToken,
  showTabBunch: showLeasesTabBunch,
  showTabInjectionToken: showLeasesTabInjectionToken,
  navigationTargetKind: leasesNavigationTargetKind,
  navigateToInjectionToken: navigateToLeasesInjectionToken,
} = leaseBunch;

/**
 * The guard on the duration keeps an unset field from reading "undefineds"; 15 becomes "15s".
 */
export const leaseDetailsInjectable = getKindDetails(leaseKindBunch, {
  firstRows: [["Holder Identity", ({ object }) => object.spec.holderIdentity]],
  rows: [
    ["Renewed", ({ object }) => toAge(object.spec.renewTime)],
    [
      "Lease Duration",
      ({ object: { spec } }) => spec.leaseDurationSeconds && `${spec.leaseDurationSeconds}s`,
    ],
    ["Lease Transitions", ({ object }) => object.spec.leaseTransitions],
  ],
});
