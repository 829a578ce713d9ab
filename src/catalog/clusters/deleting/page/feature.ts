import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceFeature } from "#kube/clusters/appearance/page/feature.ts";
import { deletingClusterRendererFeature } from "#kube/clusters/deleting/page/feature.ts";
import { clusterKubeconfigFeature } from "#kube/kubeconfigs/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { dialogFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import * as dialog from "./dialog.ts";
import * as dialogView from "./dialog-view.tsx";

/** Lets users take a cluster out of its kubeconfig. */
export const deleteClusterDialogFeature = getFeature({
  id: "delete-cluster-dialog",
  register: (di) => registerInjectablesFromModules(di, [dialog, dialogView]),
  dependencies: [
    clusterAppearanceFeature,
    clusterKubeconfigFeature,
    deletingClusterRendererFeature,
    dialogFeature,
    inputFeature,
    selectFeature,
  ],
});
