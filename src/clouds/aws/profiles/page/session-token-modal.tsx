/*
 * Asks for a new session token, and optionally new keys, for a profile whose credentials are
 * pasted by hand. The fields live in the dialog's state until saving sends them over a channel in
 * one request. Success closes the dialog with true; failure shows a notification and leaves it
 * open with what was typed.
 */
import { useState } from "react";
import { refreshSessionTokenChannel } from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { HelpOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div } from "#ui/elements/elements.ts";

/** Answers true once the profile has the new keys. */
const sessionTokenModalKind = getModalKind<[profileName: string], true>()("aws-session-token");

const SessionTokenDialog = ({ input: [profileName] }: ModalProps<[profileName: string]>) => {
  const respond = useRespondFromModal(sessionTokenModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);
  // The three fields start empty rather than with the profile's present values, so secrets already
  // stored are not brought into the dialog.
  const [sessionToken, setSessionToken] = useState("");
  const [accessKeyId, setAccessKeyId] = useState("");
  const [secretAccessKey, setSecretAccessKey] = useState("");

  // The first value is true while the request runs. The Save button is disabled for that time, so
  // a second click can't send the same keys again.
  const [isSaving, save] = useAsyncTracking(async () => {
    // Key fields left blank are sent as empty strings, not left out, so the receiver has to take
    // "" as "not given".
    const saved = await request(refreshSessionTokenChannel, {
      profileName,
      sessionToken,
      accessKeyId,
      secretAccessKey,
    });

    // Only success answers the modal. After an error the state survives, and the user can correct
    // one field without pasting the others again.
    if (saved.isOk) {
      respond(true);
    } else {
      showError(`Failed to update session token: ${formatUnknownError(saved.error)}`);
    }
  });

  // Saving needs a token that is more than blanks: "  " trims to "" and keeps the button disabled.
  // The two key fields don't count here, being optional.
  return (
    <TitledModal
      title="Update session token"
      onClose={respond}
      action={
        <PrimaryButton $enabled={sessionToken.trim() !== "" && !isSaving} $onClick={save}>
          Save
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Input
        theme="round-black"
        type="password"
        required
        autoFocus
        trim
        placeholder="Enter new AWS Session Token *"
        value={sessionToken}
        onChange={setSessionToken}
      />
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <Heading.Subsection>Update key credentials (optional)</Heading.Subsection>
        <HelpOutlineIcon $size="m" $tooltip="Certain configurations rotate these values as well" />
      </Div>
      <Input
        theme="round-black"
        trim
        placeholder="Enter new AWS Access Key ID (optional)"
        value={accessKeyId}
        onChange={setAccessKeyId}
      />
      <Input
        theme="round-black"
        type="password"
        trim
        placeholder="Enter new AWS Secret Key (optional)"
        value={secretAccessKey}
        onChange={setSecretAccessKey}
      />
    </TitledModal>
  );
};

export const sessionTokenModal = getModalInjectableBunch({
  kind: sessionTokenModalKind,
  Component: SessionTokenDialog,
  // Closing the dialog answers undefined, so whoever opened it doesn't take the keys as updated.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openSessionTokenModalInjectable = getModalOpenerInjectable(sessionTokenModalKind);
