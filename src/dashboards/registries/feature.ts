import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as imageReferences from "./image-references.ts";

/** Reads the references of images. What registries tell of them, main finds out. */
export const registryFeature = getFeature({
  id: "registry",
  register: (di) => registerInjectablesFromModules(di, [imageReferences]),
  dependencies: [utilityFeature, messagingFeature],
});
