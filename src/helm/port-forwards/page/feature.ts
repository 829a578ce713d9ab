/*
 * Splits port forwarding in the page into two features: one for the stored forwards and the
 * operations on them, and one for the user interface. The second depends on the first, as the
 * list, its menu and the assistant's function look up the store and the opening of forwards that
 * `operations` provides. The first does not depend on the second, so the store can be registered
 * without any dialog or list.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyRendererFeature } from "#kube/internal-proxy/page/feature.ts";
import { kubeObjectDetailsPanelSpecificsFeature } from "#resources/kinds/page/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import {
  itemListExportFeature,
  itemListItemCountFeature,
  itemListSearchFeature,
} from "#resources/lists/toolbar/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { portsFeature } from "#storage/child-processes/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { menuFeature } from "#ui/components/menus/feature.ts";
import { dialogFeature } from "#ui/components/modals/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as assistantFunction from "./assistant-function.ts";
import * as dialog from "./dialog.tsx";
import * as list from "./list.tsx";
import * as operations from "./operations.tsx";
import * as portRow from "./port-row.tsx";

/** Keeps the forwards of each cluster, and starts them again with it. */
export const portForwardStoreFeature = getFeature({
  id: "port-forward-store",
  // Only `operations` belongs here. A module that needs the dialog or the list would tie the store
  // to the user interface.
  register: (di) => registerInjectablesFromModules(di, [operations]),
  dependencies: [
    clusterCommonFeature,
    internalProxyRendererFeature,
    kubernetesResourcesFeature,
    loggerFeature,
    messagingFeature,
    notificationsFeature,
    persistedStateFeature,
    portsFeature,
    timersFeature,
  ],
});

/** Lets users forward ports from where they see them, and lists what they forward. */
export const portForwardFeature = getFeature({
  id: "port-forward",
  // The modules are handed over whole, as namespace imports. `menu.tsx` and `failed-start.ts`
  // aren't among them, since they export plain components and a function, which the others import
  // directly, and no injectables.
  register: (di) => registerInjectablesFromModules(di, [assistantFunction, dialog, list, portRow]),
  dependencies: [
    clusterStateFeature,
    dialogFeature,
    inputFeature,
    itemListExportFeature,
    itemListItemCountFeature,
    itemListSearchFeature,
    kubeObjectDetailsPanelSpecificsFeature,
    kubeObjectListLayoutFeature,
    menuFeature,
    portForwardStoreFeature,
    reactApplicationFeature,
  ],
});
