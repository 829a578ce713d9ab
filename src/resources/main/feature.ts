/*
 * Gathers resource features of the main process under one id: the navigator sources for admission
 * policies, dynamic resources and the Gateway API, and the certificate information.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { admissionPoliciesNavigatorSourceFeature } from "#resources/admission-policies/main/feature.ts";
import { certificateInformationFeatureForMain } from "#resources/details/certificates/main/feature.ts";
import { draNavigatorSourceFeature } from "#resources/dynamic-resources/main/feature.ts";
import { gatewayApiNavigatorSourceFeature } from "#resources/gateway-api/main/feature.ts";

/** Lists and details of Kubernetes objects, in the main process. */
export const resourcesFeatureForMain = getFeature({
  id: "resources-for-main",
  // Nothing to register here, as the work is left to the dependencies below.
  register: () => {},
  dependencies: [
    admissionPoliciesNavigatorSourceFeature,
    certificateInformationFeatureForMain,
    draNavigatorSourceFeature,
    gatewayApiNavigatorSourceFeature,
  ],
});
