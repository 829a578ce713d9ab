/*
 * Bundles the confirmation modal, its opener and the deletion behind them into one feature, along
 * with the features they build on. The three modules find each other's injectables through the
 * container, so they have to be registered together.
 */
import { openClusterTabsFeature } from "#catalog/clusters/open-tabs/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import { deletingClusterRendererFeature } from "#kube/kubeconfigs/deleting/page/feature.ts";
import { clusterKubeconfigFeature } from "#kube/kubeconfigs/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import * as deleteCluster from "./delete-cluster.ts";
import * as dialog from "./dialog.tsx";
import * as openDialog from "./open-dialog.ts";

/** Lets users take a cluster out of its kubeconfig. */
export const deleteClusterDialogFeature = getFeature({
  id: "delete-cluster-dialog",
  // A new module with injectables has to join this list. Whatever it injects from another feature
  // belongs in the dependencies below.
  register: (di) => registerInjectablesFromModules(di, [deleteCluster, dialog, openDialog]),
  dependencies: [
    clusterAppearanceFeature,
    clusterKubeconfigFeature,
    openClusterTabsFeature,
    deletingClusterRendererFeature,
    modalStackFeature,
    inputFeature,
    selectFeature,
  ],
});
