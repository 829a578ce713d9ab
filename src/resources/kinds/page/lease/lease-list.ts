/*
 * Declares the list of leases, with their holder and the time of their last renewal, from the
 * table kind, class and store. The table id and column token come from the finished bunch.
 */
import { Lease, leaseStoreInjectionToken } from "#kube/kinds/lease/lease.ts";
import { leasesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getTimeColumn } from "#resources/lists/page/value-columns.tsx";

export const leaseBunch = getKindList({
  id: leasesTableKind,
  kindClass: Lease,
  storeInjectionToken: leaseStoreInjectionToken,
  columns: [
    ["Holder", 320, (lease) => lease.spec.holderIdentity],
    getTimeColumn("Renewed", (lease: Lease) => lease.spec.renewTime),
  ],
});

export const leaseTableId = leaseBunch.kind;
export const leaseColumnInjectionToken = leaseBunch.contributables.columnInjectionToken;
