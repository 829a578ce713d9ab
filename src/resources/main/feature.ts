import { getFeature } from "#core/container/features/feature.ts";
import { certificateInformationFeatureForMain } from "#resources/details/certificates/main/feature.ts";

/** Lists and details of Kubernetes objects, in the main process. */
export const resourcesFeatureForMain = getFeature({
  id: "resources-for-main",
  register: () => {},
  dependencies: [certificateInformationFeatureForMain],
});
