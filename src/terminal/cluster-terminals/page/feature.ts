/*
 * Bundles everything the page needs for terminal tabs in a cluster's dock into one feature. Its
 * register step hands the modules of this folder to the container, and the dependencies name the
 * features they build upon, such as the dock, the emulator and messaging. The main process has a
 * feature of its own for the shells behind these tabs.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { internalProxyRendererFeature } from "#kube/internal-proxy/page/feature.ts";
import { kubeResourceFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectMenuFeature } from "#resources/object-menu/page/feature.ts";
import { terminalEmulatorFeature } from "#terminal/emulator/page/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import * as labels from "./labels.tsx";
import * as newTabMenu from "./new-tab-menu.tsx";
import * as objectMenuItems from "./object-menu-items.ts";
import * as podShell from "./pod-shell.ts";
import * as showTabs from "./show-tabs.ts";
import * as tabData from "./tab-data.ts";
import * as terminalApi from "./terminal-api.ts";
import * as terminalTab from "./terminal-tab.tsx";

/** Terminals in the docks of clusters: on this computer, in containers and on nodes. */
export const terminalDockTabFeature = getFeature({
  id: "terminal-dock-tab",
  // The modules are passed whole, so a new one has to be added to this list as well as imported.
  // They may export other things too: labels also holds the component TerminalLabel.
  register: (di) =>
    registerInjectablesFromModules(di, [
      labels,
      newTabMenu,
      objectMenuItems,
      podShell,
      showTabs,
      tabData,
      terminalApi,
      terminalTab,
    ]),
  dependencies: [
    clusterSettingsFeature,
    clusterScopedDockViewFeature,
    internalProxyRendererFeature,
    kubeResourceFeature,
    kubeObjectMenuFeature,
    loggerFeature,
    messagingFeature,
    terminalEmulatorFeature,
    timersFeature,
    utilityFeature,
  ],
});
