import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as contracts from "./contracts.ts";

/** Lets both processes write whole folders for makers of extensions. */
export const writtenFoldersFeature = getFeature({
  id: "written-folders",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
  dependencies: [messagingFeature],
});
