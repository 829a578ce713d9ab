/*
 * Draws the dialog step in which a user picks between signing in by browser and entering a client
 * secret, and runs the browser sign-in. The step hands its options to the injected sign-in
 * function, which sends a request over a channel, reports the outcome, and gives back a text on
 * failure or undefined on success. That one value steers the dialog: a text is shown under the
 * choices, undefined closes it. The client secret choice leaves through onClientSecret instead.
 * When the step unmounts, it sends the message that cancels a sign-in.
 */
import { useEffect, useState } from "react";
import {
  azureSignInCancelled,
  cancelAzureSignInChannel,
  loginInteractiveBrowserDeviceChannel,
} from "#clouds/azure/sign-in/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Choice } from "#ui/components/controls/choice.tsx";
import { RadioGroup } from "#ui/components/controls/radio.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { addAzureOrganizationModalKind, type StepProps } from "./add-modal-kind.ts";
import { showNewAzureOrganizationInjectable } from "./after-adding.ts";

/** Gives why nobody has signed in, if so. */
export const signInToAzureInjectable = make("sign-in-to-azure-by-browser", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const tell = di.inject(tellTelemetryInjectionToken);

  return async ({
    uiOrigin,
    authorityHost,
  }: Pick<StepProps, "uiOrigin" | "authorityHost">): Promise<string | undefined> => {
    // Called for success and for errors but not for a cancelled sign-in, which therefore leaves no
    // end in the telemetry. The event counts as no user interaction, since it fires when the
    // answer arrives and not at a click.
    const tellOfEnd = (action: string) =>
      tell({
        name: "azure-organization-add",
        action,
        userInteraction: false,
        params: { uiOrigin },
      });
    // Stays pending until the sign-in has ended, which can take as long as the user needs in the
    // browser. An absent or empty authorityHost goes out as undefined, which the channel allows.
    const signedIn = await request(
      loginInteractiveBrowserDeviceChannel,
      authorityHost ? { authorityHost } : undefined,
    );

    if (signedIn.isOk) {
      tellOfEnd("success");
      // Not awaited, so the notification and the closing of the dialog don't wait for the new
      // organization to be shown.
      void di.inject(showNewAzureOrganizationInjectable)(signedIn.value);
      di.inject(showSuccessNotificationInjectionToken)("Azure organization added successfully");

      return undefined;
    }

    const failed = "Login failed. Please try again.";

    // A cancelled sign-in ends here, before the log, the telemetry and the notification. The text
    // is still returned, because undefined would count as success and make the step close the
    // dialog.
    if (signedIn.error.message.includes(azureSignInCancelled)) {
      return failed;
    }

    // Name and message are joined so that the search for the lock error finds it in either of
    // them.
    const text = `${signedIn.error.name}: ${signedIn.error.message}`;
    const isLocked = text.includes("CrossPlatformLockError");
    di.inject(logErrorInjectionToken)(`Failed to login to Azure: ${text}`);
    tellOfEnd("error");
    di.inject(showErrorNotificationInjectionToken)(
      isLocked
        ? "Azure sign-in is temporarily locked — please wait a moment and try again."
        : "Failed to add Azure organization, please try again",
    );

    return isLocked
      ? "Azure sign-in is temporarily locked by another sign-in attempt. Please wait a few seconds and try again."
      : failed;
  };
});

export const SignInStep = ({
  onBack,
  onClientSecret,
  ...options
}: StepProps & { readonly onClientSecret: () => void }) => {
  const respond = useRespondFromModal(addAzureOrganizationModalKind);
  const signIn = useInject(signInToAzureInjectable);
  const sendMessage = useInject(sendMessageToChannelInjectionToken);
  const isMac = useInject(isMacInjectable);
  const [choice, setChoice] = useState("sso");
  const [{ loading, error }, setProgress] = useState<{
    readonly loading: boolean;
    readonly error?: string | undefined;
  }>({ loading: false });

  // Whoever closes the dialog has given up.
  useEffect(() => () => sendMessage(cancelAzureSignInChannel), []);

  // While this runs, loading disables Next and the choices, so no second sign-in starts from here.
  // Each setProgress replaces the whole state, so a retry clears the earlier error at once.
  const startSignIn = async () => {
    setProgress({ loading: true });
    const failure = await signIn(options);
    setProgress({ loading: false, error: failure });

    if (!failure) {
      respond();
    }
  };

  return (
    <TitledModal
      title="Add Azure organization"
      onClose={respond}
      tools={<PlainButton $onClick={onBack}>Back</PlainButton>}
      action={
        <PrimaryButton
          autoFocus
          $enabled={!loading}
          $onClick={choice === "sso" ? startSignIn : onClientSecret}
        >
          Next
        </PrimaryButton>
      }
    >
      <RadioGroup value={choice} onChange={setChoice} disabled={loading}>
        <Div $flex={{ direction: "vertical", gap: "s" }} $padding={{ bottom: "m" }}>
          <Heading.Subsection>Recommended</Heading.Subsection>
          <Choice value="sso" title="Sign in with Microsoft Entra SSO">
            Use your company login
            {isMac && (
              <>
                <br />
                When prompted, select "Always Allow" to enable secure storage of Azure
                authentication data by the OS.
              </>
            )}
          </Choice>
        </Div>
        <Div $flex={{ direction: "vertical", gap: "s" }}>
          <Heading.Subsection>Advanced Options</Heading.Subsection>
          <Choice value="client-credentials" title="Sign in with Client Secret">
            Use the tenant id, client id and client secret
          </Choice>
        </Div>
      </RadioGroup>
      {loading && (
        <Div $flex={{ verticalAlign: "center", gap: "s" }} $padding={{ top: "m" }}>
          <Spinner />
          <Span>Waiting for Azure sign-in in your browser…</Span>
        </Div>
      )}
      {error && (
        <P role="alert" $color="critical" $padding={{ top: "m" }}>
          {error}
        </P>
      )}
    </TitledModal>
  );
};
