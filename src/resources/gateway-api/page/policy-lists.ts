import {
  BackendTLSPolicy,
  backendTlsPoliciesKindBunch,
} from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import {
  ReferenceGrant,
  referenceGrantsKindBunch,
} from "#kube/kinds/gateway-api/reference-grant.ts";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { backendTlsPoliciesTableKind, referenceGrantsTableKind } from "../contracts.ts";

export const {
  bunch: backendTlsPoliciesBunch,
  tableId: backendTlsPoliciesTableId,
  columnInjectionToken: backendTlsPoliciesColumnInjectionToken,
  showTabBunch: showBackendTlsPoliciesTabBunch,
  showTabInjectionToken: showBackendTlsPoliciesTabInjectionToken,
} = getKindView({
  id: backendTlsPoliciesTableKind,
  kindClass: BackendTLSPolicy,
  storeInjectionToken: backendTlsPoliciesKindBunch.storeInjectionToken,
  columns: [
    ["Services", 200, (policy) => policy.getTargetServiceNames()],
    ["Hostname", 200, (policy) => policy.getHostname()],
    ["Validation", 150, (policy) => policy.getValidationMode()],
  ],
});

export const {
  bunch: referenceGrantsBunch,
  tableId: referenceGrantsTableId,
  columnInjectionToken: referenceGrantsColumnInjectionToken,
  showTabBunch: showReferenceGrantsTabBunch,
  showTabInjectionToken: showReferenceGrantsTabInjectionToken,
} = getKindView({
  id: referenceGrantsTableKind,
  kindClass: ReferenceGrant,
  storeInjectionToken: referenceGrantsKindBunch.storeInjectionToken,
  columns: [
    ["From", 260, (grant) => grant.getFromSummary()],
    ["To", 260, (grant) => grant.getToSummary()],
  ],
});
