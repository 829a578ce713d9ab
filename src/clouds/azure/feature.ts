import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as declarations from "./declarations.ts";

/** What main and windows share of the clusters of Azure. */
export const azureAKSFeature = getFeature({
  id: "azure-aks-feature",
  register: (di) => registerInjectablesFromModules(di, [contracts, declarations]),
});
