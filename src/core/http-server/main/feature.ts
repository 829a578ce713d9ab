import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import * as contracts from "./contracts.ts";
import * as substitutes from "./substitutes.ts";

/** Lets main wait for the user's browser, on an address of this computer. */
export const httpServerFeature = getFeature({
  id: "http-server",
  register: (di) => registerInjectablesFromModules(di, [contracts, substitutes]),
  dependencies: [loggerFeature],
});
