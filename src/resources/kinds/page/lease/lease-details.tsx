import { Lease } from "#kube/kinds/lease/lease.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";

export const leaseDetailsInjectable = getKindDetails(Lease, {
  firstRows: [["Holder Identity", ({ object }) => object.spec.holderIdentity]],
  rows: [
    [
      "Renewed",
      ({ object: { spec } }) =>
        spec.renewTime && (
          <>
            <ReactiveDuration timestamp={spec.renewTime} /> ago
          </>
        ),
    ],
    [
      "Lease Duration",
      ({ object: { spec } }) => spec.leaseDurationSeconds && `${spec.leaseDurationSeconds}s`,
    ],
    ["Lease Transitions", ({ object }) => object.spec.leaseTransitions],
  ],
});
