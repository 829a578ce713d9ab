import { useState } from "react";
import {
  azureChinaCloud,
  azurePublicCloud,
  azureUsGovernmentCloud,
  isUsableAzureAuthorityHost,
} from "#clouds/azure/known-clouds/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Choice } from "#ui/components/controls/choice.tsx";
import { RadioGroup } from "#ui/components/controls/radio.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { addAzureOrganizationModalKind } from "./add-modal-kind.ts";
import { ClientSecretStep } from "./client-secret-step.tsx";
import { SignInStep } from "./sign-in-step.tsx";

const title = "Add Azure organization";

const MethodStep = ({ onNext }: { readonly onNext: (method: string) => void }) => {
  const respond = useRespondFromModal(addAzureOrganizationModalKind);
  const [method, setMethod] = useState("recommended");

  return (
    <TitledModal
      title={title}
      onClose={respond}
      action={
        <PrimaryButton autoFocus $onClick={() => onNext(method)}>
          Next
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Heading.Subsection>Choose your Azure sign-in method</Heading.Subsection>
      <RadioGroup value={method} onChange={setMethod}>
        <Choice value="recommended" title="Sign in with recommended settings">
          Use your Azure account with default cloud and tenant detection
        </Choice>
        <Choice value="advanced" title="Advanced sign-in configuration">
          Select cloud instance and specify organization or tenant
        </Choice>
      </RadioGroup>
      <P $font={{ size: "xs", lineHeight: "normal" }}>
        Most users can use the recommended sign-in. Choose Advanced if your organization requires a
        specific Azure cloud or tenant.
      </P>
    </TitledModal>
  );
};

type CloudSettings = { readonly cloud: string; readonly typedHost: string };

const toHost = ({ authorityHost }: { readonly authorityHost: string }) =>
  new URL(authorityHost).host;

const AdvancedStep = ({
  settings,
  onChange,
  onBack,
  onNext,
}: {
  readonly settings: CloudSettings;
  readonly onChange: (settings: CloudSettings) => void;
  readonly onBack: () => void;
  readonly onNext: () => void;
}) => {
  const respond = useRespondFromModal(addAzureOrganizationModalKind);
  const { cloud, typedHost } = settings;

  return (
    <TitledModal
      title="ADVANCED AZURE SIGN-IN"
      onClose={respond}
      tools={<PlainButton $onClick={onBack}>Back</PlainButton>}
      action={
        <PrimaryButton
          $enabled={cloud !== "custom" || isUsableAzureAuthorityHost(typedHost)}
          $onClick={onNext}
        >
          Next
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <P>Configure how Ostrel connects to your Azure environment.</P>
      <Heading.Subsection>Where is your Azure environment?</Heading.Subsection>
      <RadioGroup value={cloud} onChange={(chosen) => onChange({ ...settings, cloud: chosen })}>
        <Choice value="public" title="Azure Public (Recommended)">
          Standard Azure cloud used by most organizations
        </Choice>
        <Choice value="us-government" title="Azure Government">
          US government cloud, signs in at {toHost(azureUsGovernmentCloud)}
        </Choice>
        <Choice value="china" title="Azure China">
          Cloud operated by 21Vianet, signs in at {toHost(azureChinaCloud)}
        </Choice>
        <Choice value="custom" title="Custom Azure cloud" />
      </RadioGroup>
      {cloud === "custom" && (
        <Div $flex={{ direction: "vertical", gap: "xs" }} $padding={{ left: "xl" }}>
          <Input
            theme="round-black"
            autoFocus
            placeholder={azurePublicCloud.authorityHost}
            value={typedHost}
            onChange={(typed) => onChange({ ...settings, typedHost: typed })}
          />
          <Div $font={{ size: "xs", lineHeight: "normal" }}>
            Enter the base Azure sign-in URL (HTTPS only).
            <br />
            Do not include tenant or path.
          </Div>
        </Div>
      )}
    </TitledModal>
  );
};

const hostsOfClouds: Readonly<Record<string, string>> = {
  public: azurePublicCloud.authorityHost,
  "us-government": azureUsGovernmentCloud.authorityHost,
  china: azureChinaCloud.authorityHost,
};

const AddOrganizationDialog = ({
  input: [uiOrigin, tenantId],
}: ModalProps<[uiOrigin: string, tenantId?: string | undefined]>) => {
  const [steps, setSteps] = useState<readonly string[]>([tenantId ? "client-secret" : "method"]);
  const [settings, setSettings] = useState<CloudSettings>({ cloud: "public", typedHost: "" });
  const goTo = (step: string) => setSteps([...steps, step]);
  const onBack = () => setSteps(steps.length > 1 ? steps.slice(0, -1) : ["method"]);

  const step = {
    uiOrigin,
    onBack,
    authorityHost: steps.includes("advanced")
      ? (hostsOfClouds[settings.cloud] ?? settings.typedHost)
      : undefined,
  };

  switch (steps.at(-1)) {
    case "advanced":
      return (
        <AdvancedStep
          settings={settings}
          onChange={setSettings}
          onBack={onBack}
          onNext={() => goTo("sign-in")}
        />
      );
    case "sign-in":
      return <SignInStep {...step} onClientSecret={() => goTo("client-secret")} />;
    case "client-secret":
      return <ClientSecretStep {...step} prefillTenantId={tenantId} />;
    default:
      return (
        <MethodStep onNext={(method) => goTo(method === "advanced" ? "advanced" : "sign-in")} />
      );
  }
};

export const addAzureOrganizationModal = getModalInjectableBunch({
  kind: addAzureOrganizationModalKind,
  Component: AddOrganizationDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openAddAzureOrganizationModalInjectable = getModalOpenerInjectable(
  addAzureOrganizationModalKind,
);
