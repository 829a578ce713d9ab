import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsWindowFeature } from "#core/shared-functions/page/feature.ts";
import { fetchFeature } from "../feature.ts";
import * as fetch from "./fetch.ts";

/** Lets main make the requests of a window. */
export const fetchWindowFeature = getFeature({
  id: "fetch-window",
  register: (di) => registerInjectablesFromModules(di, [fetch]),
  dependencies: [fetchFeature, sharedFunctionsWindowFeature],
});
