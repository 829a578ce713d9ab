/*
 * Bundles the views of the Gateway API into one feature, which registers the injectables found in
 * the modules given to it. It depends on the features for the kinds and for the resource views.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { gatewayApiKubeObjectsFeature } from "#kube/kinds/gateway-api/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import * as attached from "./attached.tsx";
import * as gatewayDetails from "./gateway-details.tsx";
import * as gatewayLists from "./gateway-lists.ts";
import * as policyDetails from "./policy-details.tsx";
import * as policyLists from "./policy-lists.ts";
import * as routeDetails from "./route-details.tsx";
import * as routeLists from "./route-lists.ts";

/** Lists and details of what leads traffic into clusters that have the Gateway API. */
export const gatewayApiResourceFeature = getFeature({
  id: "gateway-api-resource",
  // Modules are passed whole, so a new injectable in one of them needs no change here, but a new
  // module must be imported and added.
  register: (di) =>
    registerInjectablesFromModules(di, [
      attached,
      gatewayDetails,
      gatewayLists,
      policyDetails,
      policyLists,
      routeDetails,
      routeLists,
    ]),
  dependencies: [gatewayApiKubeObjectsFeature, kubeResourceViewsFeature],
});
