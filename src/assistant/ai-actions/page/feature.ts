/*
 * Adds the summary for kinds that come with features of their own, and joins these with the
 * built-in kinds into the one feature that brings in all the AI actions. Each group of kinds
 * becomes a single feature, which depends on the shared parts and on the feature of the group's
 * resources. Registration therefore runs from the joint feature down through its dependencies to
 * the bunches of each kind.
 */
import { getFeature } from "#core/container/features/feature.ts";
import {
  mutatingAdmissionPoliciesKindBunch,
  mutatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/mutating-admission-policy.ts";
import {
  validatingAdmissionPoliciesKindBunch,
  validatingAdmissionPolicyBindingsKindBunch,
} from "#kube/kinds/admission-policies/validating-admission-policy.ts";
import { deviceClassesKindBunch } from "#kube/kinds/dynamic-resources/device-class.ts";
import { resourceClaimsKindBunch } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import { resourceClaimTemplatesKindBunch } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import { resourceSlicesKindBunch } from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { backendTlsPoliciesKindBunch } from "#kube/kinds/gateway-api/backend-tls-policy.ts";
import { gatewaysKindBunch } from "#kube/kinds/gateway-api/gateway.ts";
import { gatewayClassesKindBunch } from "#kube/kinds/gateway-api/gateway-class.ts";
import { listenerSetsKindBunch } from "#kube/kinds/gateway-api/listener-set.ts";
import { referenceGrantsKindBunch } from "#kube/kinds/gateway-api/reference-grant.ts";
import {
  grpcRoutesKindBunch,
  httpRoutesKindBunch,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  udpRoutesKindBunch,
} from "#kube/kinds/gateway-api/routes.ts";
import { admissionPoliciesResourceFeature } from "#resources/admission-policies/page/feature.ts";
import { draResourceFeature } from "#resources/dynamic-resources/page/feature.ts";
import { gatewayApiResourceFeature } from "#resources/gateway-api/page/feature.ts";
import { askOrvexFeature } from "./ask-orvex-feature.ts";
import { getSummaryBunch } from "./attach.ts";
import { askOrvexConsumersFeature } from "./built-in-kinds.ts";
import type { KindOfObjects } from "./menu-entries.ts";

/**
 * Unlike the built-in kinds, which have a feature each, a whole group shares one here, so its
 * kinds come and go together. The id is used as given and must differ from that of every other
 * feature. The type of the second parameter is borrowed from one of the features, and the others
 * fit it as well.
 */
const getConsumersFeature = (
  id: string,
  listsFeature: typeof draResourceFeature,
  kinds: readonly KindOfObjects[],
) =>
  getFeature({
    id,
    // Used directly in map, getSummaryBunch is also handed the index and the array. It takes one
    // parameter and ignores them; if it gained an optional second one, that would receive the
    // index.
    register: (di) => di.register(...kinds.map(getSummaryBunch)),
    dependencies: [askOrvexFeature, listsFeature],
  });

/** Lets users ask about the objects of the Gateway API. */
export const gatewayApiOrvexConsumersFeature = getConsumersFeature(
  "gateway-api-orvex",
  gatewayApiResourceFeature,
  [
    backendTlsPoliciesKindBunch,
    gatewayClassesKindBunch,
    gatewaysKindBunch,
    grpcRoutesKindBunch,
    httpRoutesKindBunch,
    listenerSetsKindBunch,
    referenceGrantsKindBunch,
    tcpRoutesKindBunch,
    tlsRoutesKindBunch,
    udpRoutesKindBunch,
  ],
);

/** Lets users ask about admission policies. */
export const admissionPoliciesOrvexConsumersFeature = getConsumersFeature(
  "admission-policies-orvex",
  admissionPoliciesResourceFeature,
  [
    mutatingAdmissionPolicyBindingsKindBunch,
    mutatingAdmissionPoliciesKindBunch,
    validatingAdmissionPolicyBindingsKindBunch,
    validatingAdmissionPoliciesKindBunch,
  ],
);

/** Lets users ask about devices and who claims them. */
export const draOrvexConsumersFeature = getConsumersFeature("dra-orvex", draResourceFeature, [
  deviceClassesKindBunch,
  resourceClaimTemplatesKindBunch,
  resourceClaimsKindBunch,
  resourceSlicesKindBunch,
]);

/** Lets users ask their AI tool about what they have selected, wherever that is. */
export const aiActionsFeature = getFeature({
  id: "ai-actions",
  // Exists for its dependencies only. A new group of kinds has to be added to them to be part of
  // the AI actions.
  register: () => {},
  dependencies: [
    admissionPoliciesOrvexConsumersFeature,
    askOrvexConsumersFeature,
    draOrvexConsumersFeature,
    gatewayApiOrvexConsumersFeature,
  ],
});
