/*
 * Lists the features that the main process is made of, for its container to register. One feature
 * gathers the basics through its dependencies, and the list puts it before the areas. The exports
 * are also read by the test of services: it takes single features and lists of them alike, and
 * looks up the core feature by its name, so renaming that one means a change there too.
 */
import { accountFeatureForMain } from "#account/main/feature.ts";
import { assistantFeatureForMain } from "#assistant/main/feature.ts";
import { catalogFeatureForMain } from "#catalog/main/feature.ts";
import { cloudsFeatureForMain } from "#clouds/main/feature.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { coreFeatureForMain } from "#core/main/feature.ts";
import { dashboardsFeatureForMain } from "#dashboards/main/feature.ts";
import { extensionsFeatureForMain } from "#extensions/main/feature.ts";
import { helmFeatureForMain } from "#helm/main/feature.ts";
import { kubeFeatureForMain } from "#kube/main/feature.ts";
import { metricsFeatureForMain } from "#metrics/main/feature.ts";
import { resourcesFeatureForMain } from "#resources/main/feature.ts";
import { settingsFeatureForMain } from "#settings/main/feature.ts";
import { shellFeatureForMain } from "#shell/main/feature.ts";
import { spacesFeatureForMain } from "#spaces/main/feature.ts";
import { storageFeatureForMain } from "#storage/main/feature.ts";
import { terminalFeatureForMain } from "#terminal/main/feature.ts";
import { workspaceFeatureForMain } from "#workspace/main/feature.ts";

/** The features that every other one of the main process counts on. */
export const ostrelCoreMainFeature = getFeature({
  id: "ostrel-core-main",
  // Registers nothing itself: the feature is there for its dependencies, so that depending on it,
  // or listing it, brings all four at once.
  register: () => {},
  dependencies: [
    applicationInformationFeature,
    coreFeatureForMain,
    storageFeatureForMain,
    settingsFeatureForMain,
  ],
});

/** The areas that the main process is made of. Each lists its own features. */
export const mainFeatures: readonly Feature[] = [
  ostrelCoreMainFeature,
  shellFeatureForMain,
  kubeFeatureForMain,
  workspaceFeatureForMain,
  catalogFeatureForMain,
  resourcesFeatureForMain,
  terminalFeatureForMain,
  metricsFeatureForMain,
  helmFeatureForMain,
  accountFeatureForMain,
  cloudsFeatureForMain,
  spacesFeatureForMain,
  dashboardsFeatureForMain,
  assistantFeatureForMain,
  extensionsFeatureForMain,
];
