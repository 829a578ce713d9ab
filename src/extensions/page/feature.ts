/*
 * Joins the window features around extensions into one, so that a window needs to name only this
 * feature to depend on all of them. They range from the runtime, permissions and governance to the
 * marketplace, publishing and the tools for development. Nothing is implemented here: each feature
 * registers its own injectables, and a new one has to be both imported and listed among the
 * dependencies.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { askAiForAnswerFeature } from "#extensions/ask-ai-templates/page/feature.ts";
import { extensionDevelopmentToolsFeature } from "#extensions/development/page/feature.ts";
import { extensionGovernanceFeature } from "#extensions/governance/page/feature.ts";
import { extensionInstructionsFeature } from "#extensions/instructions/page/feature.ts";
import { labExperimentCatalogFeature } from "#extensions/lab/page/feature.ts";
import { dynamicFeaturesPreferencesFeature } from "#extensions/local/page/feature.ts";
import { marketplaceFeature } from "#extensions/marketplace/page/feature.ts";
import { extensionsNavigatorFeature } from "#extensions/navigator/page/feature.ts";
import { extensionPermissionsFeature } from "#extensions/permissions/page/feature.ts";
import { installedExtensionsPreferencesFeature } from "#extensions/preferences/page/feature.ts";
import { extensionPublishingFeature } from "#extensions/publishing/page/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { extensionScaffoldFeature } from "#extensions/scaffold/page/feature.ts";

/** Extension packages, and what they may use, in every window. */
export const extensionsFeatureForPage = getFeature({
  id: "extensions-for-page",
  // Empty because this feature has no injectables of its own. What it brings comes through its
  // dependencies alone.
  register: () => {},
  dependencies: [
    askAiForAnswerFeature,
    dynamicFeaturesFeature,
    dynamicFeaturesPreferencesFeature,
    extensionDevelopmentToolsFeature,
    extensionGovernanceFeature,
    extensionInstructionsFeature,
    extensionPermissionsFeature,
    extensionPublishingFeature,
    extensionScaffoldFeature,
    extensionsNavigatorFeature,
    installedExtensionsPreferencesFeature,
    labExperimentCatalogFeature,
    marketplaceFeature,
  ],
});
