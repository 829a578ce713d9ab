/*
 * Shows a survey by sending showForm to the frame, provided that the user allows surveys.
 */
import { provide } from "#core/container/injectable.ts";
import {
  isSurveyEnabledInjectionToken,
  type ShowSurvey,
  showSurveyByIdInjectionToken,
} from "../contracts.ts";
import { invokeRefinerInjectable } from "./survey-script.ts";

export const showSurveyByIdInjectable = provide(showSurveyByIdInjectionToken, async (di) => {
  const isEnabled = await di.inject(isSurveyEnabledInjectionToken);

  const showSurvey: ShowSurvey = (surveyId, { force = false } = {}) => {
    // Read at each call, so a change of the setting counts at once, and force does not get round
    // it.
    if (isEnabled.get()) {
      // With force the arguments are the id and true; without it, the id alone.
      di.inject(invokeRefinerInjectable)("showForm", surveyId, ...(force ? [true] : []));
    }
  };

  return showSurvey;
});
