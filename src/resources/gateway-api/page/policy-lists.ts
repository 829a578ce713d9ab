/*
 * Declares the list views of backend TLS policies and reference grants from their kinds and
 * columns, and exports the parts of each view under names of their own.
 */
import { backendTlsPoliciesKindBunch } from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import { referenceGrantsKindBunch } from "#kube/kinds/gateway-api/reference-grant.ts";
import { getKindView } from "#resources/registering/page/kind-view.ts";

export const backendTlsPoliciesBunch = getKindView(backendTlsPoliciesKindBunch, {
  columns: [
    ["Services", 200, (policy) => policy.getTargetServiceNames()],
    ["Hostname", 200, (policy) => policy.getHostname()],
    ["Validation", 150, (policy) => policy.getValidationMode()],
  ],
});

/**
 * Both the table id and the table kind are bound to kind, so they can't drift apart.
 */
export const {
  kind: backendTlsPoliciesTableId,
  kind: backendTlsPoliciesTableKind,
  columnInjectionToken: backendTlsPoliciesColumnInjectionToken,
  showTabBunch: showBackendTlsPoliciesTabBunch,
  showTabInjectionToken: showBackendTlsPoliciesTabInjectionToken,
} = backendTlsPoliciesBunch;

/**
 * The summaries condense what the details of a grant list entry by entry.
 */
export const referenceGrantsBunch = getKindView(referenceGrantsKindBunch, {
  columns: [
    ["From", 260, (grant) => grant.getFromSummary()],
    ["To", 260, (grant) => grant.getToSummary()],
  ],
});

export const {
  kind: referenceGrantsTableId,
  kind: referenceGrantsTableKind,
  columnInjectionToken: referenceGrantsColumnInjectionToken,
  showTabBunch: showReferenceGrantsTabBunch,
  showTabInjectionToken: showReferenceGrantsTabInjectionToken,
} = referenceGrantsBunch;
