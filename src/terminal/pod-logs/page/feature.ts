/*
 * Bundles the modules of this folder that put pod logs on the page into one feature, together with
 * the features that it depends on. Each module is imported as a namespace, so that it is handed
 * over whole, without its exports being named here. Its own list of dependencies covers, among
 * others, the dock, the toolbar, timers, stored state and the user's preferences.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timeUtilitiesFeature } from "#core/time-utilities/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { internalProxyRendererFeature } from "#kube/internal-proxy/page/feature.ts";
import { kubeClusterResourcesFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectMenuFeature } from "#resources/object-menu/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { searchInputToolbarFeature } from "#ui/components/search-bar/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import * as logList from "./log-list.tsx";
import * as logRow from "./log-row.tsx";
import * as logsTab from "./logs-tab.tsx";
import * as offeredValues from "./offered-values.ts";
import * as podsOfTab from "./pods-of-tab.ts";
import * as readLogs from "./read-logs.ts";
import * as saveLog from "./save-log.ts";
import * as showLogs from "./show-logs.ts";
import * as tabData from "./tab-data.ts";

/** Shows the logs of pods in the docks of clusters. */
export const podLogsFeature = getFeature({
  id: "pod-logs-feature",
  // A new module has to be both imported above and added to this list, or its injectables are not
  // registered here. The list follows the alphabet and says nothing of which module uses which.
  register: (di) =>
    registerInjectablesFromModules(di, [
      logList,
      logRow,
      logsTab,
      offeredValues,
      podsOfTab,
      readLogs,
      saveLog,
      showLogs,
      tabData,
    ]),
  dependencies: [
    clusterScopedDockViewFeature,
    internalProxyRendererFeature,
    kubeClusterResourcesFeature,
    kubeObjectMenuFeature,
    persistedStateFeature,
    searchInputToolbarFeature,
    timersFeature,
    timeUtilitiesFeature,
    toolbarFeature,
    userPreferencesFeature,
    utilityFeature,
  ],
});
