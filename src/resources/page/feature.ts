import { getFeature } from "#core/container/features/feature.ts";
import { itemListConsumersFeature } from "#resources/kinds/page/feature.ts";
import { kubeObjectTabDetailsHistoryFeature } from "#resources/tab-history/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";

/** Lists and details of Kubernetes objects, in every window. */
export const resourcesFeatureForPage = getFeature({
  id: "resources-for-page",
  register: () => {},
  dependencies: [
    itemListConsumersFeature,
    kubeObjectTabDetailsHistoryFeature,
    kubernetesResourcesFeature,
  ],
});
