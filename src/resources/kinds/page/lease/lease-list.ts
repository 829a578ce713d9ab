import { Lease, leaseStoreInjectionToken } from "#kube/kinds/lease/lease.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const leaseBunch = getKindList({
  id: "leases",
  kindClass: Lease,
  storeInjectionToken: leaseStoreInjectionToken,
  columns: [["Holder", 280, (lease) => lease.spec.holderIdentity]],
});

export const leaseTableId = leaseBunch.kind;
export const leaseColumnInjectionToken = leaseBunch.contributables.columnInjectionToken;
