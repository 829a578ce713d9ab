/*
 * Shows the dialog that signs the user in to Google and then lets him choose projects. Opened
 * without an account id, it keeps the login it gets and moves on to the choice; opened with one,
 * it renews that sign-in and closes. The progress and the errors of the sign-in live in a state
 * shared with the dialog's content, so this code acts on success alone. Closing the dialog cancels
 * the sign-in and clears that state.
 */
import { useEffect, useState } from "react";
import { toDistinctName } from "#clouds/accounts/contracts.ts";
import { showNewCloudAccountInjectionToken } from "#clouds/accounts/page/contracts.ts";
import {
  type GkeLogin,
  gkeAddProjectChannel,
  gkeOauthLoginCancelChannel,
  gkeOauthLoginChannel,
  gkeProjectKind,
  gkeReauthenticateChannel,
} from "#clouds/google/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import {
  ModalContainer,
  ModalContent,
  ModalHeader,
  TitledModal,
} from "#ui/components/modals/frame.tsx";
import { MultiSelectList } from "#ui/components/select/multi-select-list.tsx";
import { P } from "#ui/elements/elements.ts";
import { googleSignInInjectable } from "./sign-in.ts";
import { GoogleSignInContent } from "./sign-in-content.tsx";

/**
 * The origin ends up in the telemetry about added projects. The account id decides which way the
 * dialog takes.
 */
type Input = [
  uiOrigin: string,
  /** For an account whose sign-in has died. */
  accountId?: string | undefined,
];

const modalKind = getModalKind<Input>()("google-sign-in");

const ChooseProjectsStep = ({
  login: { accountId, projects, projectsListing },
  uiOrigin,
}: {
  readonly login: GkeLogin;
  readonly uiOrigin: string;
}) => {
  const respond = useRespondFromModal(modalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  const showSuccess = useInject(showSuccessNotificationInjectionToken);
  const showNewAccount = useInject(showNewCloudAccountInjectionToken);
  const tell = useInject(tellTelemetryInjectionToken);
  // Holds project ids, and starts empty, so that the user picks each project himself.
  const [chosen, setChosen] = useState<readonly string[]>([]);

  const [isAdding, add] = useAsyncTracking(async () => {
    const added = await request(gkeAddProjectChannel, {
      accountId,
      projects: projects.filter(({ projectId }) => chosen.includes(projectId)),
    });
    // Sent before the early return below, so that failures are told as well as successes.
    tell({
      name: "gke-project-add",
      action: added.isOk ? "success" : "error",
      userInteraction: true,
      params: { uiOrigin },
    });

    // The dialog stays open after a failure and keeps the choice, so the user can press Add again.
    if (!added.isOk) {
      showError(`Failed to add Google Cloud projects: ${added.error.message}`, {
        id: "add-google-projects",
      });

      return;
    }

    showSuccess(
      chosen.length === 1
        ? "Google Cloud project added"
        : `${chosen.length} Google Cloud projects added`,
      { id: "add-google-projects" },
    );
    // With several projects added, the first chosen one is shown: for a and b that is a. The empty
    // string only satisfies the type, as Add is disabled while nothing is chosen. The dialog
    // closes without waiting for the project to show up.
    void showNewAccount(gkeProjectKind, chosen[0] ?? "");
    respond();
  });

  // When the listing has failed, its message takes the place of the list. Nothing can be chosen
  // then, so Add stays disabled and closing is the way out.
  return (
    <TitledModal
      title="Choose your Google Cloud projects"
      onClose={respond}
      action={
        <PrimaryButton $enabled={chosen.length > 0 && !isAdding} $onClick={add}>
          Add
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      {projectsListing.kind === "failed" ? (
        <P role="alert" $color="critical" $font={{ lineHeight: "normal" }}>
          The projects of {accountId} could not be listed: {projectsListing.message}
        </P>
      ) : (
        <>
          <P>The clusters of these projects of {accountId} are shown:</P>
          <MultiSelectList
            id="google-projects"
            autoFocus
            placeholder="Search projects..."
            maxMenuHeight={264}
            value={chosen}
            onChange={(selected) => setChosen(selected.map(({ value }) => value))}
            options={projects.map(({ projectId, displayName }) => ({
              value: projectId,
              label: toDistinctName({ id: projectId, name: displayName }),
              isSelected: chosen.includes(projectId),
            }))}
          />
        </>
      )}
    </TitledModal>
  );
};

const GoogleSignInDialog = ({ input: [uiOrigin, accountId] }: ModalProps<Input>) => {
  const respond = useRespondFromModal(modalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const sendMessage = useInject(sendMessageToChannelInjectionToken);
  const { reset, run } = useInject(googleSignInInjectable);
  // Undefined until a sign-in succeeds; setting it swaps the sign-in for the choice of projects.
  const [login, setLogin] = useState<GkeLogin>();

  // Whoever closes the dialog has given up.
  useEffect(
    () => () => {
      // As the effect has no dependencies, this runs when the dialog goes away, after a finished
      // sign-in too. The state is shared and not the dialog's own, so without the reset the next
      // dialog would open with the last error.
      sendMessage(gkeOauthLoginCancelChannel);
      reset();
    },
    [],
  );

  const signIn = async () => {
    // Renewing needs no choice of projects: those of the account are already there. On failure the
    // dialog stays open, and its content shows the error that the run has put into the state.
    if (accountId) {
      const renewed = await run(() => request(gkeReauthenticateChannel, { accountId }));

      if (renewed.isOk) {
        respond();
      }

      return;
    }

    const signedIn = await run(() => request(gkeOauthLoginChannel));

    // A failed or cancelled sign-in leaves the login unset, which keeps the first step on screen
    // with its button to try again.
    if (signedIn.isOk) {
      setLogin(signedIn.value);
    }
  };

  return login ? (
    <ChooseProjectsStep login={login} uiOrigin={uiOrigin} />
  ) : (
    <ModalContainer $style={{ width: "calc(var(--unit) * 55)" }}>
      <ModalHeader onClose={respond}>
        {accountId ? `Sign in to Google again as ${accountId}` : "Sign in to Google Cloud"}
      </ModalHeader>
      <ModalContent>
        <GoogleSignInContent onCancel={respond} onSignIn={signIn} />
      </ModalContent>
    </ModalContainer>
  );
};

export const googleSignInModal = getModalInjectableBunch({
  kind: modalKind,
  Component: GoogleSignInDialog,
  // Closing gives no value back, as the requests sent from the dialog have done the work by then.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openGoogleSignInModalInjectable = getModalOpenerInjectable(modalKind);
