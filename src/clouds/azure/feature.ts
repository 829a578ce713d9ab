import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as declarations from "./declarations.ts";

/** The declarations about the clusters of Azure that main and windows share. */
export const azureAKSFeature = getFeature({
  id: "azure-aks-feature",
  register: (di) => registerInjectablesFromModules(di, [contracts, declarations]),
});
