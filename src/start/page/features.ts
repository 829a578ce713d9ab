import { catalogFeatureForPage } from "#catalog/page/feature.ts";
import { awsEksEntityFeature } from "#clouds/aws/feature.ts";
import { azureAKSFeature } from "#clouds/azure/feature.ts";
import { gkeEntityFeature } from "#clouds/google/feature.ts";
import { torvikFeature } from "#clouds/torvik/feature.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { coreFeatureForPage } from "#core/page/feature.ts";
import { helmFeatureForPage } from "#helm/page/feature.ts";
import { kubeFeatureForPage } from "#kube/page/feature.ts";
import { metricsFeatureForPage } from "#metrics/page/feature.ts";
import { resourcesFeatureForPage } from "#resources/page/feature.ts";
import { settingsFeatureForPage } from "#settings/page/feature.ts";
import { shellFeatureForPage } from "#shell/page/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";
import { storageFeatureForPage } from "#storage/page/feature.ts";
import { terminalFeatureForPage } from "#terminal/page/feature.ts";
import { uiFeatureForPage } from "#ui/page/feature.ts";
import { workspaceFeatureForPage } from "#workspace/page/feature.ts";
import {
  laterFeaturesAreLoadedInjectable,
  laterFeaturesAreLoadingInjectable,
} from "./load-later-features.ts";

/** The features that every other one of a window counts on. */
export const ostrelCoreRendererFeature = getFeature({
  id: "ostrel-core-renderer",
  register: (di) =>
    di.register(laterFeaturesAreLoadedInjectable, laterFeaturesAreLoadingInjectable),
  dependencies: [
    applicationInformationFeature,
    coreFeatureForPage,
    storageFeatureForPage,
    settingsFeatureForPage,
  ],
});

/**
 * What tells the places of rows whose areas join later. These rows are there at once, and would move others away from
 * under the mouse.
 */
const laterRowsFeatures: readonly Feature[] = [
  awsEksEntityFeature,
  azureAKSFeature,
  gkeEntityFeature,
  ostrelSpacesFeature,
  torvikFeature,
];

/** The areas that a window is made of when it is first drawn. Each lists its own features. */
export const windowFeatures: readonly Feature[] = [
  ostrelCoreRendererFeature,
  shellFeatureForPage,
  kubeFeatureForPage,
  uiFeatureForPage,
  workspaceFeatureForPage,
  catalogFeatureForPage,
  resourcesFeatureForPage,
  terminalFeatureForPage,
  metricsFeatureForPage,
  helmFeatureForPage,
  ...laterRowsFeatures,
];
