import { deleteClusterDialogFeature } from "#catalog/clusters/deleting/page/feature.ts";
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** Clusters and folders in one tree, in every window. */
export const catalogFeatureForPage = getFeature({
  id: "catalog-for-page",
  register: () => {},
  dependencies: [clusterSettingsFeature, deleteClusterDialogFeature],
});
