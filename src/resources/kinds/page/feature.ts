/*
 * Groups what the pages of single kinds contribute into features, each of which registers its
 * injectables and names the features it builds on. The exports of `kinds.ts` are sorted once, when
 * this module loads: list bunches go to the list feature and serve the toolbar features, and the
 * remaining injectables go to the details feature. Custom resources, pod filters, insights, event
 * statuses and menu items come from modules of their own.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getInjectablesOf, type Registrable } from "#core/container/bunch.ts";
import {
  type Feature,
  getFeature,
  registerInjectablesFromModules,
} from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { clusterKubeconfigFeature } from "#kube/kubeconfigs/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { confirmedActionsFeature } from "#resources/confirmed-actions/page/feature.ts";
import { createDialogsFeature } from "#resources/create-dialogs/page/feature.ts";
import { certificateInformationFeature } from "#resources/details/certificates/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { insightsBarFeature } from "#resources/lists/insights/page/feature.ts";
import { namespaceSelectorFeature } from "#resources/lists/namespaces/page/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import type { getKindList } from "#resources/lists/page/kind-list.tsx";
import { isKubeStoreItemListBunch } from "#resources/lists/page/kube-lists.ts";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import {
  itemListExportFeature,
  itemListItemCountFeature,
  itemListSearchFeature,
  kubeSubscriptionErrorsFeature,
  namespaceFilteringFeature,
} from "#resources/lists/toolbar/page/feature.ts";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getNamespaceSelectToolbarItemBunch } from "#resources/lists/toolbar/page/namespace-item.tsx";
import { getKubeObjectSearchToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import { columnFilterFeature } from "#resources/lists/value-filters/page/feature.ts";
import { kubeObjectMenuFeature } from "#resources/object-menu/page/feature.ts";
import { kubeObjectStatusIconFeature } from "#resources/object-status/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { createResourceTabFeature } from "#workspace/create-resource/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import * as customResourceList from "./custom-resource/custom-resource-list.tsx";
import * as customResources from "./custom-resource/custom-resources.tsx";
import * as customResourcesToolbar from "./custom-resource/toolbar.tsx";
import * as deploymentInsights from "./deployment/deployment-insights.tsx";
import * as eventStatuses from "./event/event-statuses.ts";
import * as kinds from "./kinds.ts";
import { menuItemModules } from "./menu-items.ts";
import * as podFilters from "./pod/pod-filters.ts";

type KindList = ReturnType<typeof getKindList>;

/**
 * Two levels become one: `kinds` holds one object per kind, and the values of these are the
 * exports proper. Lists, details, ids and tokens end up side by side, hence `unknown`.
 */
const exportsOfKinds = Object.values(kinds).flatMap((kind): readonly unknown[] =>
  Object.values(kind),
);
/**
 * Passing this test is what brings a list its registration and its toolbar items. The cast
 * restores the full type, whose `kind` and `isNamespaced` the toolbar features read.
 */
const kindLists = exportsOfKinds.filter(isKubeStoreItemListBunch) as readonly KindList[];

/** The lists of all built-in kinds, and the ways there. */
export const itemListConsumersFeature = getFeature({
  id: "item-list-consumers",
  // What is registered here must stay out of the details feature below, which therefore leaves out
  // the injectables of `kindLists`.
  register: (di) => di.register(...kindLists),
  dependencies: [
    createDialogsFeature,
    selectingNamespacesFeature,
    clusterSettingsFeature,
    createResourceTabFeature,
    namespaceSelectorFeature,
    clusterStateFeature,
    kubeKindsFeature,
    kubeObjectListLayoutFeature,
    kubernetesResourcesFeature,
    navigationFeature,
  ],
});

/** Puts something in the toolbars of all lists of built-in kinds. */
const getToolbarFeature = (
  id: string,
  dependency: Feature,
  getItem: (list: KindList) => Registrable | false,
) =>
  getFeature({
    id,
    // A getter answers `false` for a list that is to have no such item, and these answers must be
    // gone before `register`, which takes registrables only.
    register: (di) => di.register(...kindLists.map(getItem).filter((item) => item !== false)),
    dependencies: [dependency, itemListConsumersFeature],
  });

/**
 * For a kind outside namespaces `isNamespaced && ...` is `false`, so its list gets no namespace
 * select.
 */
export const namespaceFilteringConsumersFeature = getToolbarFeature(
  "namespace-filtering-consumers",
  namespaceFilteringFeature,
  ({ kind, isNamespaced }) => isNamespaced && getNamespaceSelectToolbarItemBunch({ tableId: kind }),
);

/**
 * An item is tied to its table by `tableId`, which has to equal the `kind` of the list.
 */
export const itemListSearchConsumersFeature = getToolbarFeature(
  "item-list-search-consumers",
  itemListSearchFeature,
  ({ kind }) => getKubeObjectSearchToolbarItemBunch({ tableId: kind }),
);

export const kubeSubscriptionErrorsConsumersFeature = getToolbarFeature(
  "kube-subscription-errors-consumers",
  kubeSubscriptionErrorsFeature,
  ({ kind }) => getSubscriptionErrorsToolbarItemBunch({ tableId: kind }),
);

export const itemListExportConsumersFeature = getToolbarFeature(
  "item-list-export-consumers",
  itemListExportFeature,
  ({ kind }) => getExportToolbarItemBunch({ tableId: kind }),
);

export const itemListItemCountConsumersFeature = getToolbarFeature(
  "item-list-item-count-consumers",
  itemListItemCountFeature,
  ({ kind }) => getItemCountToolbarItemBunch({ tableId: kind }),
);

/** The lists of all kinds that clusters serve besides the built-in ones. */
export const customResourcesFeature = getFeature({
  id: "custom-resources",
  // The toolbar features above go through `kindLists` alone and add nothing for lists made here.
  // Hence the dependencies name the basic toolbar features, not their consumers.
  register: (di) =>
    registerInjectablesFromModules(di, [
      customResourceList,
      customResources,
      customResourcesToolbar,
    ]),
  dependencies: [
    clusterSettingsFeature,
    createResourceTabFeature,
    itemListExportFeature,
    itemListItemCountFeature,
    itemListSearchFeature,
    kubeObjectListLayoutFeature,
    kubeSubscriptionErrorsFeature,
    namespaceFilteringFeature,
  ],
});

/** Lets users narrow the pods to some values of a column. */
export const podListFilteringFeature = getFeature({
  id: "pod-list-filtering",
  // The filters are for the pod list, which `itemListConsumersFeature` registers, so that feature
  // is a dependency as well.
  register: (di) => registerInjectablesFromModules(di, [podFilters]),
  dependencies: [kubeKindsFeature, columnFilterFeature, itemListConsumersFeature],
});

/** Sums up the deployments that a list shows. */
export const deploymentListInsightsFeature = getFeature({
  id: "deployment-list-insights",
  register: (di) => registerInjectablesFromModules(di, [deploymentInsights]),
  dependencies: [
    kubeKindsFeature,
    insightsBarFeature,
    itemListConsumersFeature,
    kubeObjectStatusIconFeature,
  ],
});

/** The details of each built-in kind. */
export const kubeObjectDetailsPanelSpecificsFeature = getFeature({
  id: "kube-object-details-panel-specifics",
  register: (di) => {
    // The modules of kinds export lists and other things together, and `itemListConsumersFeature`
    // registers the lists. The comparison goes injectable by injectable, since a part of a list
    // bunch may also be exported under its own name, as `showTabBunch` of the autoscalers is.
    const ofLists = new Set(getInjectablesOf(kindLists));

    // Of a module that exports a list bunch, its `showTabBunch` and a details injectable, just the
    // details are left. Without the filter the same injectables would be registered by two
    // features.
    di.register(...getInjectablesOf(exportsOfKinds).filter((each) => !ofLists.has(each)));
  },
  dependencies: [
    confirmedActionsFeature,
    createDialogsFeature,
    kubeKindsFeature,
    certificateInformationFeature,
    inputFeature,
    kubeObjectDetailsPanelFeature,
    monacoEditorFeature,
  ],
});

/** Warns of objects by their events. */
export const kubeEventStatusesFeature = getFeature({
  id: "kube-event-statuses",
  // The module exports one bunch with a status text per API version and kind, so a further kind is
  // added there and nothing changes here.
  register: (di) => registerInjectablesFromModules(di, [eventStatuses]),
  dependencies: [kubeKindsFeature, kubeObjectStatusIconFeature],
});

/** The menu items that only objects of single kinds have. */
export const kindMenuItemsFeature = getFeature({
  id: "kind-menu-items",
  // The modules come as a ready-made list, so an item in a new module is registered once
  // `menuItemModules` holds that module.
  register: (di) => registerInjectablesFromModules(di, menuItemModules),
  dependencies: [
    internalProxyFeature,
    clusterKubeconfigFeature,
    kubeKindsFeature,
    inputFeature,
    kubeObjectMenuFeature,
    modalStackFeature,
    monacoEditorFeature,
  ],
});
