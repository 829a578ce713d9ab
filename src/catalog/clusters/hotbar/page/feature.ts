/*
 * Makes clusters pinnable by registering two modules, whose exports only reach the container
 * through this feature. The dependencies name the features of the navigator, the cluster views,
 * the hotbar and the icons, which the registered code builds on.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { hotbarFeature } from "#catalog/hotbar/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import * as clusterItem from "./cluster-item.tsx";
import * as pinning from "./pinning.ts";

/** Lets users pin clusters. */
export const clusterHotbarFeature = getFeature({
  id: "cluster-hotbar",
  register: (di) => registerInjectablesFromModules(di, [clusterItem, pinning]),
  dependencies: [navigatorFeature, clusterViewsFeature, hotbarFeature, iconFeature],
});
