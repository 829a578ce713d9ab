import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { awsEksEntityFeature } from "../feature.ts";
import * as regions from "./regions.ts";

/** Tells main and windows which regions AWS has. */
export const awsRegionsFeature = getFeature({
  id: "aws-regions",
  register: (di) => registerInjectablesFromModules(di, [regions]),
  dependencies: [awsEksEntityFeature],
});
