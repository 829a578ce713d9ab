import { getFeature } from "#core/container/features/feature.ts";
import { sharedFunctionsWindowFeature } from "#core/shared-functions/page/feature.ts";
import { fsFeature } from "../feature.ts";

/** Lets the file functions of a window ask main. */
export const fsWindowFeature = getFeature({
  id: "fs-window",
  register: () => {},
  dependencies: [fsFeature, sharedFunctionsWindowFeature],
});
