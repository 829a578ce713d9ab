import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { CheckIcon, CloseIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { modalQueueItemInjectionToken } from "#ui/components/modal-queue/contracts.ts";
import { FullScreenModal } from "#ui/components/modals/modal.tsx";
import { Button, Div } from "#ui/elements/elements.ts";
import { onboardingWizardInjectable } from "./wizard.ts";

const StepList = observer(() => {
  const { steps, currentIndex, completedStepIds, moveTo } = useInject(onboardingWizardInjectable);

  return (
    <Div
      $flex={{ direction: "vertical", gap: "xxs" }}
      $flexChild="fixed"
      $padding="m"
      $backgroundColor="backgroundSecondary"
      $style={{ width: 220 }}
    >
      {steps.get().map(({ id, title }, index) => {
        const isCurrent = index === currentIndex.get();

        return (
          <Button
            key={id}
            aria-current={isCurrent && "step"}
            $flex={{ verticalAlign: "center", horizontalAlign: "space-between", gap: "xs" }}
            $height="3xl"
            $padding={{ horizontal: "s" }}
            $border={{ radius: "m" }}
            $textAlign="left"
            $color={isCurrent ? "textHighlight" : "textDefault"}
            $backgroundColor={isCurrent ? "grey70" : { hover: "grey80" }}
            $onClick={() => moveTo(index)}
          >
            {title}
            {completedStepIds.get().includes(id) && <CheckIcon $size="m" />}
          </Button>
        );
      })}
    </Div>
  );
});

export const OnboardingWizardDialog = observer(() => {
  const { steps, currentIndex, isShown, close, back, next, finish } = useInject(
    onboardingWizardInjectable,
  );
  const index = currentIndex.get();
  const step = steps.get()[index];

  if (!step) {
    return null;
  }

  const { id, title, Description, Component } = step;
  const isLast = index === steps.get().length - 1;

  return (
    <FullScreenModal
      show={isShown.get()}
      onKeyDown={({ key }) => {
        if (key === "Escape") {
          close();
        }
      }}
    >
      <Div
        role="dialog"
        aria-modal
        data-onboarding-wizard-dialog-test
        $flex={{}}
        $backgroundColor="grey70"
        $overflow="hidden"
        $style={{
          position: "relative",
          width: "min(900px, 90vw)",
          height: "min(600px, 85vh)",
          borderRadius: 10,
        }}
      >
        <StepList />
        <Div $flex={{ direction: "vertical", gap: "m" }} $flexChild="shrinkable" $padding="xl">
          <Button
            aria-label="Close"
            data-onboarding-wizard-close-test
            $size="xl"
            $interactive
            $style={{ position: "absolute", top: 12, right: 12, zIndex: 1 }}
            $onClick={close}
          >
            <CloseIcon $size="l" />
          </Button>
          <Heading.Page data-onboarding-wizard-heading-test={id}>{title}</Heading.Page>
          <Div $color="textDefault">
            <Description />
          </Div>
          <Div $flexChild="shrinkable" $overflow={{ y: "auto" }}>
            <Component />
          </Div>
          <Div $flex={{ horizontalAlign: "space-between" }}>
            <div>
              {index > 0 && (
                <PlainButton data-onboarding-wizard-back-test $onClick={back}>
                  Back
                </PlainButton>
              )}
            </div>
            <PrimaryButton $onClick={isLast ? finish : next}>
              {isLast ? "Finish" : "Next"}
            </PrimaryButton>
          </Div>
        </Div>
      </Div>
    </FullScreenModal>
  );
});

export const onboardingWizardDialogInjectable = getInjectable({
  id: "onboarding-wizard-dialog",
  injectionToken: modalQueueItemInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    id: "onboarding-wizard-dialog",
    Component: OnboardingWizardDialog,
    isEnabled: di.inject(onboardingWizardInjectable).isShown,
    orderNumber: 100,
  }),
});
