import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Choice } from "#ui/components/controls/choice.tsx";
import { RadioGroup } from "#ui/components/controls/radio.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div } from "#ui/elements/elements.ts";
import { addAwsProfileModalKind } from "./add-modal-kind.ts";
import { openAddAwsProfileDialogInjectionToken } from "./contracts.ts";
import { IamRoleStep } from "./iam-role-step.tsx";
import { IamUserStep } from "./iam-user-step.tsx";
import { SsoSteps } from "./sso-steps.tsx";

const methods = [
  {
    group: "Recommended",
    value: "sso-login",
    title: "Sign in with AWS SSO",
    subtitle: "Use your company login (IAM Identity Center)",
    Step: SsoSteps,
  },
  {
    group: "Advanced options",
    value: "iam-user-sign-in",
    title: "Access Key Sign-in (IAM User)",
    subtitle: "Use AWS Access Key ID and Secret Key",
    Step: IamUserStep,
  },
  {
    group: "Advanced options",
    value: "iam-role-sign-in",
    title: "Connect via IAM Role",
    subtitle: "Assume a role using existing credentials or another session",
    Step: IamRoleStep,
  },
] as const;

type Method = (typeof methods)[number];

const MethodStep = ({ onChoose }: { readonly onChoose: (method: Method) => void }) => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const tell = useInject(tellTelemetryInjectionToken);
  const [method, setMethod] = useState<Method>(methods[0]);

  const choose = (chosen: Method) => {
    tell({
      name: "aws-profile-add",
      action: "choose-method",
      userInteraction: true,
      params: { method: chosen.value },
    });
    setMethod(chosen);
  };

  return (
    <TitledModal
      title="Add AWS profile"
      onClose={respond}
      action={
        <PrimaryButton autoFocus $onClick={() => onChoose(method)}>
          Next
        </PrimaryButton>
      }
    >
      <RadioGroup value={method} onChange={choose}>
        {Array.from(
          Map.groupBy(methods, ({ group }) => group),
          ([group, ofGroup]) => (
            <Div key={group} $flex={{ direction: "vertical", gap: "s" }} $padding={{ bottom: "m" }}>
              <Heading.Subsection>{group}</Heading.Subsection>
              {ofGroup.map((each) => (
                <Choice key={each.value} value={each} title={each.title}>
                  {each.subtitle}
                </Choice>
              ))}
            </Div>
          ),
        )}
      </RadioGroup>
    </TitledModal>
  );
};

const AddProfileDialog = ({ input: [uiOrigin] }: ModalProps<[uiOrigin: string]>) => {
  const [method, setMethod] = useState<Method>();

  return method ? <method.Step uiOrigin={uiOrigin} /> : <MethodStep onChoose={setMethod} />;
};

export const addAwsProfileModal = getModalInjectableBunch({
  kind: addAwsProfileModalKind,
  Component: AddProfileDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openAddAwsProfileModalInjectable = getModalOpenerInjectable(addAwsProfileModalKind);

export const openAddAwsProfileDialogInjectable = provide(
  openAddAwsProfileDialogInjectionToken,
  (di) => (uiOrigin) => void di.inject(openAddAwsProfileModalInjectable)(uiOrigin),
);
