/*
 * Bundles the injectables of the details panel with the features that they rely on. Modules are
 * imported as namespaces and handed over whole, so the list below names files and not single
 * injectables. The dependencies bring in the cluster's resources and stores, the panels and
 * navigation around the details, and the drawer, spinner and tabs that they are drawn with.
 */
import { useInjectDeferAwaitFeature } from "#core/container/components/use-sync-inject.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubeClusterResourcesFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectStoreFeature } from "#kube/stores/feature.ts";
import { detailsPanelFeature } from "#resources/details/panels/page/feature.ts";
import { kubeResourceNavigationFeature } from "#resources/tabs/navigation/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { drawerFeature } from "#ui/components/drawer/feature.ts";
import { spinnerFeature } from "#ui/components/indicators/feature.ts";
import { tabsFeature } from "#ui/components/tabs/feature.ts";
import * as currentKind from "./current-kind.ts";
import * as navigation from "./navigation.ts";
import * as objectPanel from "./object-panel.tsx";
import * as operations from "./operations.ts";
import * as unsavedTexts from "./unsaved-texts.ts";

/** The details of an object beside the list that it is in. */
export const kubeObjectDetailsPanelFeature = getFeature({
  id: "kube-object-details-panel",
  // A new module with injectables has to be added to this list to be registered. Modules with
  // components only, such as details.tsx, are reached by plain imports and have no place here.
  register: (di) =>
    registerInjectablesFromModules(di, [
      currentKind,
      navigation,
      objectPanel,
      operations,
      unsavedTexts,
    ]),
  dependencies: [
    kubeClusterResourcesFeature,
    clusterStateFeature,
    detailsPanelFeature,
    drawerFeature,
    kubeObjectStoreFeature,
    kubeResourceNavigationFeature,
    kubernetesResourcesFeature,
    spinnerFeature,
    tabsFeature,
    useInjectDeferAwaitFeature,
  ],
});
