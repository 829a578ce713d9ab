import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as pageAddress from "./page-address.ts";

/** Tells where the window's page comes from. */
export const routingFeature = getFeature({
  id: "routing",
  register: (di) => registerInjectablesFromModules(di, [pageAddress]),
});
