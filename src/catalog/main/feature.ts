/*
 * Gathers the catalog's features for the main process under one id, so that depending on this one
 * brings in the command palette, hotbar and usage report parts.
 */
import { commandPaletteMainFeature } from "#catalog/command-palette/main/feature.ts";
import { hotbarMainFeature } from "#catalog/hotbar/main/feature.ts";
import {
  cloudSyncReporterFeature,
  telemetryForClusterConnectFeature,
} from "#catalog/usage-reports/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters and folders in one tree, in the main process. */
export const catalogFeatureForMain = getFeature({
  id: "catalog-for-main",
  // Nothing to register here, as the dependencies bring their own injectables.
  register: () => {},
  dependencies: [
    commandPaletteMainFeature,
    hotbarMainFeature,
    cloudSyncReporterFeature,
    telemetryForClusterConnectFeature,
  ],
});
