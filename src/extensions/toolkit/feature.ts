import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as address from "./address.ts";

/** Tells where npm gets what extensions are built with. */
export const extensionToolkitFeature = getFeature({
  id: "extension-toolkit",
  register: (di) => registerInjectablesFromModules(di, [address]),
  dependencies: [varsFeature],
});
