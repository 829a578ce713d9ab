import { clamp } from "es-toolkit";
import { action, computed, observable } from "mobx";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { type OnboardingWizardStep, onboardingWizardStepInjectionToken } from "../contracts.ts";

/** Which revision of each step the user has finished. */
export const finishedOnboardingStepsInjectable = make("finished-onboarding-steps", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["onboarding-wizard", "finished-steps"],
    observable.map<string, number>([], { deep: false }),
  ),
);

export const onboardingWizardInjectable = make("onboarding-wizard", (di) => {
  const contributedSteps = di.inject(computedInjectManyInjectionToken)(
    onboardingWizardStepInjectionToken,
  );
  const finished = di.inject(finishedOnboardingStepsInjectable);
  const isClosed = observable.box(false);
  const chosenIndex = observable.box<number>();

  const steps = computed(() => orderByOrderNumber(contributedSteps.get()));

  const isFinished = ({ id, revision }: OnboardingWizardStep) =>
    (finished.reactive.current()?.get(id) ?? -1) >= revision;

  const firstOpenIndex = computed(() => steps.get().findIndex((step) => !isFinished(step)));
  const currentIndex = computed(() => chosenIndex.get() ?? firstOpenIndex.get());

  const finishCurrentStep = () => {
    const step = steps.get()[currentIndex.get()];

    if (step) {
      finished.reactive.current()?.set(step.id, step.revision);
    }
  };

  const moveTo = (index: number) =>
    chosenIndex.set(clamp(index, 0, Math.max(0, steps.get().length - 1)));

  return {
    steps,
    currentIndex,
    completedStepIds: computed(() =>
      steps
        .get()
        .filter(isFinished)
        .map(({ id }) => id),
    ),
    // Before the finished ones are known, none is shown.
    isShown: computed(
      () =>
        !isClosed.get() &&
        finished.reactive.current() !== undefined &&
        (chosenIndex.get() !== undefined || firstOpenIndex.get() >= 0),
    ),
    /** What is left comes back with the next start. */
    close: action(() => isClosed.set(true)),
    back: action(() => moveTo(currentIndex.get() - 1)),
    next: action(() => {
      const index = currentIndex.get();
      finishCurrentStep();
      moveTo(index + 1);
    }),
    finish: action(() => {
      finishCurrentStep();
      isClosed.set(true);
    }),
    moveTo: action(moveTo),
  };
});
