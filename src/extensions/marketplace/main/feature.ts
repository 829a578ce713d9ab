/*
 * Registers, for the main process, the work on the disk and the reservations that windows make by
 * name. The dependencies bring what these inject, such as the folder for user data and the options
 * for the registry.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { packageRegistryMainFeature } from "#extensions/registry/main/feature.ts";
import { publicExtensionVersionsFeature } from "../feature.ts";
import * as reservations from "./reservations.ts";
import * as versionsOnDisk from "./versions-on-disk.ts";

/** Puts versions of public extensions on the disk, for the windows that run them. */
export const publicExtensionVersionsMainFeature = getFeature({
  id: "public-extension-versions-main",
  // Registered together, because the clean-up of old versions passes over what is reserved.
  register: (di) => registerInjectablesFromModules(di, [reservations, versionsOnDisk]),
  dependencies: [
    appPathsFeature,
    packageRegistryMainFeature,
    publicExtensionVersionsFeature,
    sharedFunctionsMainFeature,
  ],
});
