/*
 * Gathers the account features of the main process under one feature, so that whoever depends on
 * it gets sign-in, the platform client, feedback, support, surveys and status together.
 */
import { sendFeedbackMainFeature } from "#account/feedback/main/feature.ts";
import { ostrelPlatformClientMainFeature } from "#account/platform/main/feature.ts";
import { ostrelIdAuthMainFeature } from "#account/sign-in/main/feature.ts";
import { vovuraVarevStatusFeature } from "#account/status/main/feature.ts";
import { supportMainFeature } from "#account/support-chat/main/feature.ts";
import { surveyMainFeature } from "#account/surveys/main/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";

/** The user's account with the platform, in the main process. */
export const accountFeatureForMain = getFeature({
  id: "account-for-main",
  // Has nothing of its own to register; its whole effect lies in the dependencies.
  register: () => {},
  dependencies: [
    ostrelIdAuthMainFeature,
    ostrelPlatformClientMainFeature,
    sendFeedbackMainFeature,
    supportMainFeature,
    surveyMainFeature,
    vovuraVarevStatusFeature,
  ],
});
