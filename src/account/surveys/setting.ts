/*
 * Backs both survey tokens with one and the same switch, so what the preference sets is what the
 * other modules read.
 */
import { provide } from "#core/container/injectable.ts";
import { getSwitchOfFormerExtension } from "#storage/extension-store/contracts.ts";
import { isSurveyEnabledInjectionToken, setSurveyEnabledInjectionToken } from "./contracts.ts";

export const surveySwitch = getSwitchOfFormerExtension("survey");

export const isSurveyEnabledInjectable = provide(isSurveyEnabledInjectionToken, (di) =>
  di.inject(surveySwitch.isEnabled),
);

export const setSurveyEnabledInjectable = provide(setSurveyEnabledInjectionToken, (di) =>
  di.inject(surveySwitch.setEnabled),
);
