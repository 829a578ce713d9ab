import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// Short surveys in the window, for who allows them. A service draws them that is not ours.

/** Whether the user allows surveys. It resolves once that is known. */
export const isSurveyEnabledInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<boolean>>>("is-survey-enabled");

export const setSurveyEnabledInjectionToken =
  getServiceInjectionToken<Promise<(isEnabled: boolean) => void>>("set-survey-enabled");

export type ShowSurvey = (surveyId: string, options?: { readonly force?: boolean }) => void;

/** Shows a survey, unless the user allows none. With `force`, it shows one that he has seen. */
export const showSurveyByIdInjectionToken =
  getServiceInjectionToken<Promise<ShowSurvey>>("show-survey-by-id");

/** Tells the service who the user is. */
export const identifySurveyUserInjectionToken =
  getServiceInjectionToken<Promise<() => Promise<void>>>("identify-survey-user");
