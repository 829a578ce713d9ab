/*
 * Registers the menu rows of clusters together with what they call: the connecting function and
 * the check for local clusters. The dependencies cover what the rows lead to, such as the
 * settings, the dialog for deleting and the drop-down menus themselves.
 */
import { deleteClusterDialogFeature } from "#catalog/clusters/deleting/page/feature.ts";
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import {
  clusterManagerRendererFeature,
  clusterStateFeature,
} from "#kube/clusters/connecting/page/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import * as connection from "./connection.ts";
import * as isLocal from "./is-local.ts";
import * as menus from "./menus.tsx";

/** The actions for a cluster wherever it is shown. */
export const clusterMenusFeature = getFeature({
  id: "cluster-menus",
  // The components in `rows.tsx` aren't listed, because they are no injectables: `menus` hands
  // them to the menu items that it declares.
  register: (di) => registerInjectablesFromModules(di, [connection, isLocal, menus]),
  dependencies: [
    clusterManagerRendererFeature,
    entityAggregatorRendererFeature,
    clusterStateFeature,
    clusterSettingsFeature,
    clusterViewsFeature,
    deleteClusterDialogFeature,
    dropDownMenuFeature,
  ],
});
