import { catalogFeatureForMain } from "#catalog/main/feature.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { appPathsSetupMainFeature } from "#core/application-paths/main/feature.ts";
import { computedChannelFeatureForMain } from "#core/computed-channels/main/feature.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { loggerFeatureForMain } from "#core/log-transports/main/feature.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/slow-runnables/feature.ts";
import { helmFeatureForMain } from "#helm/main/feature.ts";
import { kubeFeatureForMain } from "#kube/main/feature.ts";
import { metricsFeatureForMain } from "#metrics/main/feature.ts";
import { resourcesFeatureForMain } from "#resources/main/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import { pacProxyAgentFeature, systemProxyMainFeature } from "#settings/proxies/main/feature.ts";
import { themeMainFeature } from "#settings/themes/main/feature.ts";
import { userPreferencesMainFeature } from "#settings/user-preferences/main/feature.ts";
import {
  applicationMenuMainFeature,
  someMenuItemsKludgeFeature,
} from "#shell/application-menu/main/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { logsExportFeature } from "#shell/log-export/main/feature.ts";
import { subWindowMainFeature } from "#shell/sub-windows/main/feature.ts";
import { trayMainFeature } from "#shell/tray/main/feature.ts";
import { urlRouterMainFeature } from "#shell/url-router/main/feature.ts";
import { windowMessagingMainFeature } from "#shell/window-messaging/main/feature.ts";
import {
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
} from "#shell/windows/main/feature.ts";
import { certificatesMainFeature } from "#storage/certificates/main/feature.ts";
import { cliFeatureForMain, execMainFeature } from "#storage/child-processes/main/feature.ts";
import { clearStateMainFeature } from "#storage/clear-state/main/feature.ts";
import { persistentStorageMainFeature } from "#storage/configuration-stores/main/feature.ts";
import { syncedStoresMainFeature } from "#storage/configuration-stores/synced-stores/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { localStorageFeature } from "#storage/local-storage/feature.ts";
import {
  machineIdMainFeature,
  machineIdMigrateFromOstrelIdFeature,
} from "#storage/machine-id/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { terminalFeatureForMain } from "#terminal/main/feature.ts";
import { workspaceFeatureForMain } from "#workspace/main/feature.ts";

/** What every other feature of the main process counts on. */
export const ostrelCoreMainFeature = getFeature({
  id: "ostrel-core-main",
  register: () => {},
  dependencies: [
    varsMainFeature,
    applicationInformationFeature,
    appPathsSetupMainFeature,
    fsMainFeature,
    execMainFeature,
    persistentStorageMainFeature,
    syncedStoresMainFeature,
    userPreferencesMainFeature,
    fetchMainFeature,
    themeMainFeature,
    certificatesMainFeature,
    pacProxyAgentFeature,
    localStorageFeature,
  ],
});

/** What the main process is made of, in the order of registration. Dependencies come first by themselves. */
export const mainFeatures: readonly Feature[] = [
  ostrelCoreMainFeature,
  ostrelCliMainFeature,
  messagingFeatureForMain,
  computedChannelFeatureForMain,
  clearStateMainFeature,
  cliFeatureForMain,
  electronMainFeature,
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
  subWindowMainFeature,
  windowMessagingMainFeature,
  urlRouterMainFeature,
  runManyPerformanceLoggingFeature,
  loggerFeatureForMain,
  runManyOfSlowRunnablesFeature,
  persistedStateForMainFeature,
  applicationMenuMainFeature,
  someMenuItemsKludgeFeature,
  trayMainFeature,
  logsExportFeature,
  machineIdMainFeature,
  machineIdMigrateFromOstrelIdFeature,
  systemProxyMainFeature,
  environmentVariablesMainFeature,
  loginShellMainFeature,
  kubeFeatureForMain,
  workspaceFeatureForMain,
  catalogFeatureForMain,
  resourcesFeatureForMain,
  terminalFeatureForMain,
  metricsFeatureForMain,
  helmFeatureForMain,
];
