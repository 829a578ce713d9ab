import { catalogFeatureForPage } from "#catalog/page/feature.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { appPathsSetupRendererFeature } from "#core/application-paths/page/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { rendererUncaughtErrorLoggingFeature } from "#core/failures/page/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeatureForRenderer } from "#core/log-transports/page/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { messagingFeatureForRenderer } from "#core/messaging/page/feature.ts";
import { networkRendererFeature } from "#core/network-state/page/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { applicationElectronRendererFeature } from "#core/processes/page/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/slow-runnables/feature.ts";
import { timeUtilitiesFeature } from "#core/time-utilities/feature.ts";
import { computedIntervalFeature, timersFeature } from "#core/timers/feature.ts";
import { helmFeatureForPage } from "#helm/page/feature.ts";
import { kubeFeatureForPage } from "#kube/page/feature.ts";
import { metricsFeatureForPage } from "#metrics/page/feature.ts";
import { resourcesFeatureForPage } from "#resources/page/feature.ts";
import { loginShellPageFeature } from "#settings/login-shell/page/feature.ts";
import { httpsProxyMigrationFeature, systemProxyFeature } from "#settings/proxies/feature.ts";
import { baseStylesheetsFeature, themeRendererFeature } from "#settings/themes/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { subWindowRendererFeature } from "#shell/sub-windows/page/feature.ts";
import { urlRouterRendererFeature } from "#shell/url-router/page/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { windowZoomFeature } from "#shell/windows/page/feature.ts";
import { certificatesFeature } from "#storage/certificates/feature.ts";
import { portsFeature } from "#storage/child-processes/feature.ts";
import { cliFeatureForRenderer, execWindowFeature } from "#storage/child-processes/page/feature.ts";
import { persistentStorageRendererFeature } from "#storage/configuration-stores/page/feature.ts";
import { syncedStoresWindowFeature } from "#storage/configuration-stores/synced-stores/page/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { localStorageFeatureForRenderer } from "#storage/local-storage/page/feature.ts";
import { machineIdRendererFeature } from "#storage/machine-id/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { migrationRecoveryNotificationFeature } from "#storage/persisted-state/migrations/page/feature.ts";
import { persistedStateForRendererFeature } from "#storage/persisted-state/page/feature.ts";
import { terminalFeatureForPage } from "#terminal/page/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { uiFeatureForPage } from "#ui/page/feature.ts";
import { workspaceFeatureForPage } from "#workspace/page/feature.ts";
import { routingFeature } from "#workspace/page-address/page/feature.ts";
import { subWindowHostFeature } from "#workspace/sub-windows/page/feature.ts";
import { reactApplicationFeature, rootLayoutFeature } from "#workspace/window-root/page/feature.ts";

/** What every other feature of a window counts on. */
export const ostrelCoreRendererFeature = getFeature({
  id: "ostrel-core-renderer",
  register: () => {},
  dependencies: [
    varsFeature,
    applicationInformationFeature,
    loggerFeature,
    applicationFeature,
    messagingFeature,
    computedChannelFeature,
    utilityFeature,
    computedIntervalFeature,
    fsWindowFeature,
    appPathsSetupRendererFeature,
    userPreferencesFeature,
    fetchWindowFeature,
    applicationElectronRendererFeature,
    themeRendererFeature,
    certificatesFeature,
    timersFeature,
    timeUtilitiesFeature,
    httpsProxyMigrationFeature,
    withAutoDisposeFeature,
    computedInjectManySettledFeature,
  ],
});

/** What every window is made of, in the order of registration. Dependencies come first by themselves. */
export const windowFeatures: readonly Feature[] = [
  baseStylesheetsFeature,
  ostrelCoreRendererFeature,
  elementComponentFeature,
  messagingFeatureForRenderer,
  rootLayoutFeature,
  networkRendererFeature,
  cliFeatureForRenderer,
  electronRendererFeature,
  windowZoomFeature,
  subWindowRendererFeature,
  subWindowHostFeature,
  windowMessagingRendererFeature,
  urlRouterRendererFeature,
  runManyPerformanceLoggingFeature,
  loggerFeatureForRenderer,
  runManyOfSlowRunnablesFeature,
  persistedStateForRendererFeature,
  machineIdRendererFeature,
  systemProxyFeature,
  environmentVariablesFeature,
  loginShellPageFeature,
  routingFeature,
  execWindowFeature,
  migrationRecoveryNotificationFeature,
  persistentStorageRendererFeature,
  syncedStoresWindowFeature,
  localStorageFeatureForRenderer,
  portsFeature,
  reactApplicationFeature,
  persistedStateFeature,
  rendererUncaughtErrorLoggingFeature,
  kubeFeatureForPage,
  uiFeatureForPage,
  workspaceFeatureForPage,
  catalogFeatureForPage,
  resourcesFeatureForPage,
  terminalFeatureForPage,
  metricsFeatureForPage,
  helmFeatureForPage,
];
