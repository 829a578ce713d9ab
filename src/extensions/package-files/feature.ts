import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as contracts from "./contracts.ts";

/** Lets both processes read what extensions say of themselves. */
export const extensionFilesFeature = getFeature({
  id: "extension-files",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
  dependencies: [messagingFeature],
});
