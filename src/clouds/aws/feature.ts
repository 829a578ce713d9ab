import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as declarations from "./declarations.ts";
import * as expiredTokenErrors from "./expired-token-errors.ts";
import * as manualRegions from "./manual-regions.ts";

/** The declarations about the clusters of AWS that main and windows share. */
export const awsEksEntityFeature = getFeature({
  id: "aws-eks-entity-feature",
  register: (di) =>
    registerInjectablesFromModules(di, [
      contracts,
      declarations,
      expiredTokenErrors,
      manualRegions,
    ]),
});
