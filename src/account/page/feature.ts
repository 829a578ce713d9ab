/*
 * Gathers the account features of a window under one feature. The survey feature is listed
 * although the onboarding help depends on it as well, so surveys stay here even if that help is
 * taken out.
 */
import { sendFeedbackRendererFeature } from "#account/feedback/page/feature.ts";
import { clusterOnboardingHelpFeature } from "#account/first-cluster-help/page/feature.ts";
import { performanceMonitoringRendererFeature } from "#account/performance-monitoring/page/feature.ts";
import { ostrelPlatformClientCommonFeature } from "#account/platform/feature.ts";
import { supportFeature } from "#account/support-chat/page/feature.ts";
import { surveyRendererFeature } from "#account/surveys/page/feature.ts";
import { ostrelIdAuthFeature } from "#account/user-menu/page/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The user's account with the platform, in every window. */
export const accountFeatureForPage = getFeature({
  id: "account-for-page",
  // Left empty because the dependencies do the registering.
  register: () => {},
  dependencies: [
    clusterOnboardingHelpFeature,
    ostrelIdAuthFeature,
    ostrelPlatformClientCommonFeature,
    performanceMonitoringRendererFeature,
    sendFeedbackRendererFeature,
    supportFeature,
    surveyRendererFeature,
  ],
});
