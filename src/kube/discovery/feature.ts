import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as discover from "./discover.ts";

/** Finds out what clusters serve. */
export const apiResourcesFeature = getFeature({
  id: "api-resources",
  register: (di) => registerInjectablesFromModules(di, [discover]),
});
