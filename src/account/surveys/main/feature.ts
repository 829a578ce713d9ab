/*
 * Registers the page for surveys with the feature that serves pages for frames. The address of the
 * survey script comes from the build settings, hence the dependency on the environment variables.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { strangersPageInjectionToken } from "#shell/strangers-frames/contracts.ts";
import { strangersFramesMainFeature } from "#shell/strangers-frames/main/feature.ts";

/**
 * The name must stay the one that survey-script.ts opens its frame with, "surveys".
 */
export const surveysPageInjectable = getInjectable({
  id: "surveys-page",
  injectionToken: strangersPageInjectionToken,
  instantiate: (di) => ({
    name: "surveys",
    bundle: "surveys-frame.js",
    scriptAddress: di.inject(buildSettingInjectionToken, "OSTREL_SURVEY_SCRIPT_ADDRESS"),
  }),
});

/** Serves the page that surveys are drawn in. */
export const surveyMainFeature = getFeature({
  id: "survey-main-feature",
  register: (di) => di.register(surveysPageInjectable),
  dependencies: [environmentVariablesMainFeature, strangersFramesMainFeature],
});
