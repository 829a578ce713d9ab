/*
 * Collects the features that the list views of this package rely on, from cluster state to the
 * details panel. The toolbar features correspond to the items that getToolbarBunch and getKindView
 * place above a list, so a new kind of item there usually brings a dependency here.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import {
  itemListExportFeature,
  itemListItemCountFeature,
  itemListSearchFeature,
  kubeSubscriptionErrorsFeature,
  namespaceFilteringFeature,
} from "#resources/lists/toolbar/page/feature.ts";
import { createResourceTabFeature } from "#workspace/create-resource/page/feature.ts";

/** The services for the views of all kinds that are declared by the functions of this package. */
export const kubeResourceViewsFeature = getFeature({
  id: "kube-resource-views",
  // The dependencies do all the work; the views themselves are registered as bunches elsewhere.
  register: () => {},
  dependencies: [
    clusterSettingsFeature,
    clusterStateFeature,
    createResourceTabFeature,
    itemListExportFeature,
    itemListItemCountFeature,
    itemListSearchFeature,
    kubeObjectDetailsPanelFeature,
    kubeObjectListLayoutFeature,
    kubeSubscriptionErrorsFeature,
    namespaceFilteringFeature,
  ],
});
