/*
 * Draws the five extension features of the main process together under one id, so that a single
 * dependency on this feature brings them all in. It registers nothing of its own: `register` is
 * empty, and the work is left to the dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { publicExtensionVersionsMainFeature } from "#extensions/marketplace/main/feature.ts";
import { extensionFilesMainFeature } from "#extensions/package-files/main/feature.ts";
import { extensionRuntimeMainFeature } from "#extensions/runtime/main/feature.ts";
import { extensionToolkitMainFeature } from "#extensions/toolkit/main/feature.ts";
import { writtenFoldersMainFeature } from "#extensions/written-folders/main/feature.ts";

/** Extension packages, and what they may use, in the main process. */
export const extensionsFeatureForMain = getFeature({
  id: "extensions-for-main",
  register: () => {},
  dependencies: [
    extensionFilesMainFeature,
    extensionRuntimeMainFeature,
    extensionToolkitMainFeature,
    publicExtensionVersionsMainFeature,
    writtenFoldersMainFeature,
  ],
});
