/*
 * Signs the user in to an SSO profile through the browser. The injectable at the end begins the
 * sign-in and opens the modal only when the user has something to confirm; the modal then waits
 * for the credentials and answers true once they are there. Closing the modal cancels the wait.
 * The panel with the code is exported, since the steps for adding a profile show it too.
 */
import { useEffect } from "react";
import {
  type AwsSsoSignIn,
  cancelVerificationChannel,
  requestAwsProfileActivationChannel,
  waitForGetRoleCredentialsChannel,
} from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Button, Div, P } from "#ui/elements/elements.ts";

/** Tells the user to confirm a sign-in in his browser, and by what he knows it. */
export const SignInToConfirm = ({ verificationUri, userCode }: AwsSsoSignIn) => {
  // The link is a button, so that the address opens in the user's browser and not inside the
  // application's window.
  const openLink = useInject(openLinkInBrowserInjectionToken);

  return (
    <Div $flex={{ direction: "vertical", gap: "m" }} $font={{ lineHeight: "normal" }}>
      <Div $flex={{ verticalAlign: "center", gap: "s" }}>
        <Spinner />
        <P>Confirm the sign-in in your browser. It shows this code:</P>
      </Div>
      <Div $font={{ size: "xxl" }} $color="textHighlight" $textAlign="center">
        {userCode}
      </Div>
      <P>
        Nothing has opened? Go to{" "}
        <Button role="link" $color="link" $onClick={() => openLink(verificationUri)}>
          {verificationUri}
        </Button>
      </P>
    </Div>
  );
};

type Input = [profileName: string, signIn: AwsSsoSignIn];

/** Answers true once the profile has its credentials. */
const signInModalKind = getModalKind<Input, true>()("aws-sign-in");

const SignInDialog = ({ input: [profileName, signIn] }: ModalProps<Input>) => {
  const respond = useRespondFromModal(signInModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const sendMessage = useInject(sendMessageToChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);

  // Waiting begins when the dialog mounts and runs once, because the list of dependencies is
  // empty.
  useEffect(() => {
    void request(waitForGetRoleCredentialsChannel, profileName).then((signedIn) => {
      // Cancelling is no failure, and leaves no text.
      if (!signedIn.isOk && signedIn.error) {
        showError(`Failed to sign in to AWS profile ${profileName}: ${signedIn.error}`);
      }

      // Both failure and cancelling answer undefined, so the caller only has to tell true from the
      // rest.
      respond(signedIn.isOk ? true : undefined);
    });

    // Runs however the dialog goes away, also after an answer. Without it the other side would go
    // on waiting for a sign-in that nobody sees any more.
    return () => sendMessage(cancelVerificationChannel);
  }, []);

  return (
    <TitledModal title={`Sign in to ${profileName}`} onClose={respond}>
      <SignInToConfirm {...signIn} />
    </TitledModal>
  );
};

export const signInModal = getModalInjectableBunch({
  kind: signInModalKind,
  Component: SignInDialog,
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openSignInModalInjectable = getModalOpenerInjectable(signInModalKind);

/** Signs the user in for a profile, if no earlier sign-in does. Gives whether the profile has its credentials. */
export const signInToAwsProfileInjectable = make("sign-in-to-aws-profile", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const openModal = di.inject(openSignInModalInjectable);

  return async (profileName: string): Promise<boolean> => {
    // Three outcomes: an error, success with a sign-in to confirm, or success without a value,
    // which means that an earlier sign-in still holds.
    const begun = await request(requestAwsProfileActivationChannel, profileName);

    if (!begun.isOk) {
      di.inject(showErrorNotificationInjectionToken)(
        `Failed to sign in to AWS profile ${profileName}: ${begun.error}`,
      );

      return false;
    }

    // A dialog closed early gives undefined, which Boolean turns into false. With nothing to
    // confirm, no dialog opens and the answer is true at once.
    return begun.value ? Boolean(await openModal(profileName, begun.value)) : true;
  };
});
