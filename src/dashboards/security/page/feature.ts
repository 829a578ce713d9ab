import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import { securityStoresFeature } from "../feature.ts";
import * as lists from "./lists.tsx";
import * as severities from "./severities.tsx";

/** The security center of each cluster. */
export const securityCenterFeature = getFeature({
  id: "security-center",
  register: (di) => registerInjectablesFromModules(di, [lists, severities]),
  dependencies: [kubeResourceViewsFeature, securityStoresFeature],
});
