import { getFeature } from "#core/container/features/feature.ts";
import { preferencesMainFeature } from "#workspace/preferences/main/feature.ts";
import { mainViewKludgeMainFeature } from "#workspace/tab-requests/main/feature.ts";
import { rootLayoutMainFeature } from "#workspace/window-root/main/feature.ts";

/** The frame that views are shown in, in the main process. */
export const workspaceFeatureForMain = getFeature({
  id: "workspace-for-main",
  register: () => {},
  dependencies: [mainViewKludgeMainFeature, preferencesMainFeature, rootLayoutMainFeature],
});
