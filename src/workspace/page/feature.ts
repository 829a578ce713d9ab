import { getFeature } from "#core/container/features/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";

/** The frame that views are shown in, in every window. */
export const workspaceFeatureForPage = getFeature({
  id: "workspace-for-page",
  register: () => {},
  dependencies: [navigationFeature],
});
