/*
 * Brings together what navigation to lists and editors needs at run time: the general list target
 * from the contracts, the editor target, the link component and the functions behind showing a
 * list. The dependencies name the features whose tokens these use.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { editResourceTabFeature } from "#workspace/edit-resource/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import { kubeResourceListNavigation } from "../contracts.ts";
import * as editorNavigation from "./editor-navigation.ts";
import * as listLink from "./list-link.tsx";
import * as showList from "./show-list.ts";

/** Takes users to the lists of kinds, and to the editors of objects. */
export const kubeResourceNavigationFeature = getFeature({
  id: "kube-resource-navigation",
  register: (di) => {
    // Registered by itself, since it is exported from the contracts and not from one of the page
    // modules below.
    di.register(kubeResourceListNavigation);
    // Takes whole modules, so an injectable exported from one of these three needs no line of its
    // own here.
    registerInjectablesFromModules(di, [editorNavigation, listLink, showList]);
  },
  dependencies: [
    selectingNamespacesFeature,
    kubeObjectStoreFeature,
    clusterStateFeature,
    dropDownMenuFeature,
    editResourceTabFeature,
    kubernetesResourcesFeature,
    navigationFeature,
  ],
});
