/*
 * Bundles the edit tab, its operations and its data into one feature for the container. Its
 * dependencies bring in what those modules inject, such as cluster access, dock tabs, editors and
 * notifications.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { editorFeature } from "#workspace/editor-panels/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as editResourceTab from "./edit-resource-tab.tsx";
import * as operations from "./operations.ts";
import * as tabData from "./tab-data.ts";

/** Lets users edit the objects of a cluster as YAML. */
export const editResourceTabFeature = getFeature({
  id: "edit-resource-tab",
  // Whole modules are handed over here, so a further module with injectables has to be added to
  // this list before the container knows of it.
  register: (di) => registerInjectablesFromModules(di, [editResourceTab, operations, tabData]),
  dependencies: [
    clusterCommonFeature,
    internalProxyFeature,
    clusterScopedDockViewFeature,
    editorFeature,
    loggerFeature,
    notificationsFeature,
    toolbarFeature,
  ],
});
