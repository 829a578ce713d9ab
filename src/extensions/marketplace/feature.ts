import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as versionsOnDisk from "./versions-on-disk.ts";

/** Lets both processes put versions of public extensions on the disk. */
export const publicExtensionVersionsFeature = getFeature({
  id: "public-extension-versions",
  register: (di) => registerInjectablesFromModules(di, [versionsOnDisk]),
  dependencies: [messagingFeature],
});
