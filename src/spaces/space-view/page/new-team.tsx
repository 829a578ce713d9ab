/*
 * Lets the user create a team in a space from a modal. The form gathers the name and calls
 * createTeamInjectable, which asks the platform and tells the user how it went. It answers with a
 * boolean instead of throwing, and by that the form decides whether to close. After a success the
 * followed space is refreshed, so whatever shows the space gets the new team. The modal is opened
 * through openNewTeamModalInjectable with the space as its input.
 */
import { useState } from "react";
import { createTeamInjectionToken } from "#account/platform/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { isRequiredValidator } from "#ui/components/inputs/validators.ts";
import { Heading } from "#ui/components/layout/headings.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { followedSpaceInjectionToken, type ShownSpace } from "../contracts.ts";

const failure = "Creating a new team failed.";

/** Creates a team in a space. Gives whether that went well. */
export const createTeamInjectable = make("create-team-in-space", (di) => {
  const showError = di.inject(showErrorNotificationInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);

  // Failures end here as a notification and false, so a caller needs no try of its own but has to
  // look at the answer.
  return async (spaceId: string, name: string): Promise<boolean> => {
    try {
      // Thrown inside the try on purpose: a missing id takes the same way as a refused request, to
      // one notification and false, without the platform being asked.
      if (!spaceId) {
        throw new Error("The space has no id");
      }

      await di.inject(createTeamInjectionToken)({ team: { name, description: "", spaceId } });
    } catch {
      showError?.(failure);

      return false;
    }

    // Outside the try, so that an error from showing this message isn't reported as a failed
    // creation when the team already exists.
    showSuccess?.(`Team ${name} created.`);

    return true;
  };
});

/**
 * The tuple is what the opener has to be given and what the form receives as its input. Changing
 * it affects both.
 */
const newTeamModalKind = getModalKind<[space: ShownSpace]>()("new-team-in-space");

const NewTeamForm = ({ input: [space] }: ModalProps<[space: ShownSpace]>) => {
  const close = useRespondFromModal(newTeamModalKind);
  const create = useInject(createTeamInjectable);
  const tell = useInject(tellTelemetryInjectionToken);
  // Followed spaces are kept by name, so this refreshes the one that other views of the same space
  // read.
  const { refresh } = useInject(followedSpaceInjectionToken, space.name);
  const [name, setName] = useState("");

  // After a failure none of these steps runs: the modal stays open with the typed name, ready for
  // another try. Telemetry is told of successes alone.
  const [isCreating, submit] = useAsyncTracking(async () => {
    // Spaces around the name are cut off before it is sent: " ops " becomes "ops".
    if (await create(space.id, name.trim())) {
      refresh();
      close();
      tell({
        name: "command-palette-team-create",
        userInteraction: true,
        params: { spaceId: space.id },
        action: "telemetry",
      });
    }
  });

  // The button and Enter are separate ways to submit, and both test isCreating. Without that a
  // second Enter during the request would create the team twice or fail on its name.
  return (
    <TitledModal
      title="Create New Team"
      onClose={close}
      action={
        <PrimaryButton $enabled={name.trim() !== "" && !isCreating} $onClick={submit}>
          Create
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Heading.Subsection>Team Name *</Heading.Subsection>
      <Input
        theme="round-black"
        required
        autoFocus
        aria-label="Team Name"
        placeholder="Enter a new team name"
        validators={isRequiredValidator}
        value={name}
        onChange={setName}
        onSubmit={() => !isCreating && submit()}
      />
    </TitledModal>
  );
};

export const newTeamModal = getModalInjectableBunch({
  kind: newTeamModalKind,
  Component: NewTeamForm,
  // Closing the modal without creating a team gives undefined, and so does a success: the opener
  // can't tell them apart by the answer.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openNewTeamModalInjectable = getModalOpenerInjectable(newTeamModalKind);
