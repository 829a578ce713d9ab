/*
 * Brings together the window's side of surveys: telling the service who the user is, the switch in
 * the preferences, showing a survey by its id, and the frame that carries the commands. The first
 * three consult the setting that surveyFeature registers, and identifying and showing both send
 * their commands through survey-script.ts.
 */
import { signedInUserFeature } from "#core/account/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { strangersFramesFeature } from "#shell/strangers-frames/page/feature.ts";
import { machineIdRendererFeature } from "#storage/machine-id/page/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { surveyFeature } from "../feature.ts";
import * as identifyUser from "./identify-user.ts";
import * as preference from "./preference.tsx";
import * as showSurvey from "./show-survey.ts";
import * as surveyScript from "./survey-script.ts";

/** Shows surveys to who allows them. */
export const surveyRendererFeature = getFeature({
  id: "survey-renderer-feature",
  // A new module has to be added to this list, and the features whose tokens it injects to the
  // dependencies below.
  register: (di) =>
    registerInjectablesFromModules(di, [identifyUser, preference, showSurvey, surveyScript]),
  dependencies: [
    applicationFeature,
    elementComponentFeature,
    environmentVariablesFeature,
    fetchFeature,
    machineIdRendererFeature,
    signedInUserFeature,
    strangersFramesFeature,
    surveyFeature,
    switchFeature,
    utilityFeature,
    varsFeature,
  ],
});
