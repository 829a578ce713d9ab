/*
 * Adds an Azure organization by client credentials, from the form in the modal to the request and
 * its aftermath. The form trims what was typed and hands it to the injectable, which sends the
 * request, notifies the user, tells telemetry and starts showing the new account. The outcome
 * comes back as a result, thrown errors included, so the form has one path for failures. On
 * success the form answers the modal; otherwise it stays open with the error text and the typed
 * values.
 */
import { useState } from "react";
import { addAksOrganizationWithClientCredentialsChannel } from "#clouds/azure/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { isRequiredValidator } from "#ui/components/inputs/validators.ts";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { addAzureOrganizationModalKind, type StepProps } from "./add-modal-kind.ts";
import { showNewAzureOrganizationInjectable } from "./after-adding.ts";

/**
 * Values as they are sent, already trimmed by the form.
 */
type Credentials = {
  readonly tenantId: string;
  readonly clientId: string;
  readonly clientSecret: string;
};

/**
 * Kept apart from the component, so that the notifications, telemetry and navigation do not depend
 * on the form's rendering.
 */
export const addAzureOrganizationWithSecretInjectable = make(
  "add-azure-organization-with-secret",
  (di) => {
    const request = di.inject(requestFromChannelInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);
    const showError = di.inject(showErrorNotificationInjectionToken);
    const tell = di.inject(tellTelemetryInjectionToken);

    // Resolves to an error result when the request throws, so a caller checks isOk and needs no
    // catch of its own for a failed request.
    return async (
      credentials: Credentials,
      { uiOrigin, authorityHost }: Pick<StepProps, "uiOrigin" | "authorityHost">,
    ): Promise<Result<undefined, unknown>> => {
      // The extra params are spread after the flow but before uiOrigin, so they can add a reason
      // and cannot replace the origin.
      const tellOfEnd = (action: string, params = {}) =>
        tell({
          name: "azure-organization-add",
          action,
          userInteraction: true,
          params: { flow: "client-credentials", ...params, uiOrigin },
        });

      try {
        const added = await request(addAksOrganizationWithClientCredentialsChannel, {
          ...credentials,
          authorityHost,
        });

        if (added.isOk) {
          showSuccess("Azure organization added successfully", { id: "add-azure-organization" });
          tellOfEnd("success");
          // Not awaited, so the form can close without waiting for the reload and the navigation.
          // An error in that work therefore does not reach the catch below and does not turn the
          // added organization into a failure.
          void di.inject(showNewAzureOrganizationInjectable)(credentials);
        } else {
          showError("Failed to add Azure organization using client credentials.", {
            id: "add-azure-organization",
          });
          tellOfEnd("failure", { reason: added.error.message });
        }

        // Returned for failures as well, because the form shows the details of the error while the
        // notification stays general.
        return added;
      } catch (error) {
        // Reached when something above throws, as opposed to the request answering with an error.
        // The user gets the same notification in both cases.
        showError("Failed to add Azure organization using client credentials.", {
          id: "add-azure-organization",
        });

        return result.error(error);
      }
    };
  },
);

/**
 * The first step's choices, uiOrigin and authorityHost, travel on in the rest props to the adding
 * function. A prefilled tenant id is just the initial value of the field and can still be edited.
 */
export const ClientSecretStep = ({
  prefillTenantId = "",
  onBack,
  ...options
}: StepProps & { readonly prefillTenantId?: string | undefined }) => {
  const respond = useRespondFromModal(addAzureOrganizationModalKind);
  const add = useInject(addAzureOrganizationWithSecretInjectable);
  // The state reads the prefill on the first render alone; a later change of the prop does not
  // overwrite what the user typed.
  const [tenantId, setTenantId] = useState(prefillTenantId);
  const [clientId, setClientId] = useState("");
  const [clientSecret, setClientSecret] = useState("");
  // Rebuilt on each render from the raw texts, which stay untrimmed in the inputs so that typing a
  // space is not undone. " t1 " is sent as "t1".
  const credentials = {
    tenantId: tenantId.trim(),
    clientId: clientId.trim(),
    clientSecret: clientSecret.trim(),
  };

  const [failure, setFailure] = useState<string>();

  const [isLoading, submit] = useAsyncTracking(async () => {
    // Clears the message of the previous attempt, so that an old error is not shown beside the
    // spinner.
    setFailure(undefined);
    const added = await add(credentials, options);

    if (added.isOk) {
      // Answers the modal without a value, just as closing it does; the success is reported by the
      // notification instead.
      respond();
    } else {
      setFailure(formatUnknownError(added.error));
    }
  });

  // Needs three values that are non-empty after trimming, and no attempt under way. A secret of
  // nothing but spaces becomes an empty string and keeps the button disabled.
  const isReady = Object.values(credentials).every(Boolean) && !isLoading;
  // Enter in an input bypasses the button, so the readiness is checked here again; otherwise
  // incomplete credentials or a second request could be sent.
  const submitByEnter = () => void (isReady && submit());

  return (
    <TitledModal
      title={<Span $style={{ textTransform: "uppercase" }}>Sign in with Client Secret</Span>}
      onClose={respond}
      tools={<PlainButton $onClick={onBack}>Back</PlainButton>}
      action={
        <PrimaryButton $enabled={isReady} $onClick={submit}>
          Next
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Input
        theme="round-black"
        required
        autoFocus
        placeholder="Tenant ID *"
        validators={isRequiredValidator}
        value={tenantId}
        onChange={setTenantId}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        required
        placeholder="Client ID *"
        validators={isRequiredValidator}
        value={clientId}
        onChange={setClientId}
        onSubmit={submitByEnter}
      />
      <Input
        theme="round-black"
        type="password"
        required
        placeholder="Client Secret *"
        validators={isRequiredValidator}
        value={clientSecret}
        onChange={setClientSecret}
        onSubmit={submitByEnter}
      />
      {isLoading && <Spinner />}
      {failure && (
        <Div role="alert" $color="critical" $font={{ size: "xs", lineHeight: "normal" }}>
          {failure}
        </Div>
      )}
    </TitledModal>
  );
};
