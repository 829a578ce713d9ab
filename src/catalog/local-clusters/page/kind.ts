/*
 * Declares the local kubeconfigs folder as a kind of navigator item, tied to the entity kind that
 * it stands for.
 */
import { localKubeconfigsNavigatorItemKind } from "#catalog/clusters/contracts.ts";
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { localKubeConfigsKind } from "#kube/kubeconfigs/contracts.ts";

export const localKubeconfigsNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: localKubeconfigsNavigatorItemKind,
  description: "The folder of the clusters in the user's own kubeconfigs.",
  exportedAs: {
    packageName: "@k8sostrel/cluster-contracts",
    exportName: "localKubeconfigsNavigatorItemKind",
  },
  entityKinds: [localKubeConfigsKind],
  // Empty for every entity, so the kind alone names the folder and no id tells two of them apart.
  toIds: () => [],
});
