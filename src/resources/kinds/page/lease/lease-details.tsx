/*
 * Declares the details of a lease: its holder first, then the age of the last renewal, the
 * duration and the number of transitions. A duration of 15 reads "15s".
 */
import { Lease } from "#kube/kinds/lease/lease.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge } from "#resources/details/page/values.tsx";

export const leaseDetailsInjectable = getKindDetails(Lease, {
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
