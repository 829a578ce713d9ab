import type { ComponentType } from "react";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/**
 * A step of the wizard that helps a new user. The wizard opens by itself while there are steps that its user has
 * not finished.
 */
export type OnboardingWizardStep = {
  readonly id: string;
  readonly title: string;
  readonly Description: ComponentType;
  readonly Component: ComponentType;
  /** Raise it to show the step also to who has finished it before. */
  readonly revision: number;
  readonly orderNumber: number;
};

export const onboardingWizardStepInjectionToken = getInjectionToken2<() => OnboardingWizardStep>({
  id: "onboarding-wizard-step",
  cardinality: "zero-or-many",
})();
