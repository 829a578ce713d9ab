/*
 * Gathers the page side of the workspace under one feature, so that whoever registers it gets the
 * root layout, the main view with its additions, the preferences, the bars and the rest by way of
 * its dependencies. It holds no logic and shares no state: what the features do with each other is
 * settled in their own modules. A further feature takes part once it is listed in `dependencies`,
 * since an import alone tells the container nothing. The pages of the preferences come as features
 * apart from `preferencesFeature`, which brings the tab they are shown in.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { architectureMismatchModalFeature } from "#workspace/architecture-notice/page/feature.ts";
import { createResourceTabFeature } from "#workspace/create-resource/page/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { dockTabsIntoMainViewFeature } from "#workspace/dock-tabs-in-main-view/page/feature.ts";
import { editResourceTabFeature } from "#workspace/edit-resource/page/feature.ts";
import { integrationsPreferencesFeature } from "#workspace/integrations/page/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { mainViewTabHistoryFeature } from "#workspace/main-view-history/page/feature.ts";
import { historyNavigationFeature } from "#workspace/navigation/history/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { userOnboardingWizardFeature } from "#workspace/onboarding/page/feature.ts";
import { routingFeature } from "#workspace/page-address/page/feature.ts";
import {
  applicationPreferencesFeature,
  editorPreferencesFeature,
  proxyPreferencesFeature,
  userPreferencesRendererFeature,
} from "#workspace/preference-pages/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import { releaseNotesFeature } from "#workspace/release-notes/page/feature.ts";
import { statusBarFeature } from "#workspace/status-bar/page/feature.ts";
import { subWindowHostFeature } from "#workspace/sub-windows/page/feature.ts";
import { mainViewRendererKludgeFeature } from "#workspace/tab-requests/page/feature.ts";
import { tabsInWindowsFeature } from "#workspace/tabs-in-windows/page/feature.ts";
import { topBarFeature, windowControlsRendererFeature } from "#workspace/top-bar/page/feature.ts";
import { welcomeFeature } from "#workspace/welcome/page/feature.ts";
import { reactApplicationFeature, rootLayoutFeature } from "#workspace/window-root/page/feature.ts";

/** The frame that views are shown in, in every window. */
export const workspaceFeatureForPage = getFeature({
  id: "workspace-for-page",
  // Empty because this feature has no injectables of its own. One that belongs to a single part of
  // the workspace goes into the feature of that part, so that it comes and goes with it and can be
  // registered without the whole frame.
  register: () => {},
  dependencies: [
    rootLayoutFeature,
    reactApplicationFeature,
    routingFeature,
    subWindowHostFeature,
    architectureMismatchModalFeature,
    clusterScopedDockViewFeature,
    createResourceTabFeature,
    dockTabsIntoMainViewFeature,
    editResourceTabFeature,
    historyNavigationFeature,
    integrationsPreferencesFeature,
    mainViewSplitScreenFeature,
    mainViewRendererKludgeFeature,
    mainViewTabHistoryFeature,
    navigationFeature,
    notificationsFeature,
    preferencesFeature,
    applicationPreferencesFeature,
    editorPreferencesFeature,
    proxyPreferencesFeature,
    userPreferencesRendererFeature,
    releaseNotesFeature,
    statusBarFeature,
    tabsInWindowsFeature,
    userOnboardingWizardFeature,
    topBarFeature,
    welcomeFeature,
    windowControlsRendererFeature,
  ],
});
