import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as files from "./files.ts";

/** Reads and changes the user's files of AWS. */
export const awsEksUtilsFeature = getFeature({
  id: "aws-eks-utils-feature",
  register: (di) => registerInjectablesFromModules(di, [files]),
});
