/*
 * Registers the injectables for publishing: the dialog, the entry for AI tools, the npm run
 * itself, the record of published versions and the npm session. The features it depends on supply
 * what these modules inject, such as the npm runner and the registry.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { extensionDevelopmentToolsFeature } from "#extensions/development/page/feature.ts";
import { dynamicFeaturesPreferencesFeature } from "#extensions/local/page/feature.ts";
import { extensionFilesFeature } from "#extensions/package-files/feature.ts";
import { packageRegistryFeature } from "#extensions/registry/feature.ts";
import * as dialog from "./dialog.tsx";
import * as forAiTools from "./for-ai-tools.ts";
import * as publishExtension from "./publish-extension.ts";
import * as publishedVersions from "./published-versions.ts";
import * as session from "./session.ts";

/** Publishes extensions to npm. */
export const extensionPublishingFeature = getFeature({
  id: "extension-publishing",
  // question.tsx and one-time-password.tsx are not listed, as they export components and no
  // injectables.
  register: (di) =>
    registerInjectablesFromModules(di, [
      dialog,
      forAiTools,
      publishExtension,
      publishedVersions,
      session,
    ]),
  dependencies: [
    dynamicFeaturesPreferencesFeature,
    extensionDevelopmentToolsFeature,
    extensionFilesFeature,
    packageRegistryFeature,
  ],
});
