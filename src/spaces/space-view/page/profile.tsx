/*
 * Shows the profile of a space and saves the user's changes to it. The draft holds just the fields
 * he has touched and lays them over what the platform last told, so the inputs follow the platform
 * wherever he wrote nothing. Saving sends those fields alone. The draft is forgotten later, when a
 * new answer about the space has arrived, and not right after the request. Draft and followed
 * space are both kept by space name, so the section and the saving code work on the same ones.
 */
import { computed, when } from "mobx";
import { observer } from "mobx-react";
import { useId } from "react";
import { Actions } from "#account/permissions/contracts.ts";
import { updateSpaceInjectionToken } from "#account/platform/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import {
  changeSpaceInjectionToken,
  followedSpaceInjectionToken,
  mayInSpaceInjectionToken,
  type ShownSpace,
} from "../contracts.ts";
import { createDraftOfUser } from "./draft.ts";
import { Section } from "./section.tsx";

type Profile = { readonly displayName: string; readonly description: string };

/** The user's changes to the profile of a space, by its name, that are not saved yet. */
export const profileDraftInjectable = getInjectable({
  id: "space-profile-draft",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, spaceName: string) => {
    const { space } = di.inject(followedSpaceInjectionToken, spaceName);
    // Starts empty, which means that nothing is changed. A field in here counts as written even if
    // it is an empty string.
    const written = createDraftOfUser<Partial<Profile>>(di, {});

    return {
      profile: computed((): Profile => {
        // While the space is loading, or when its answer is an error, both fields fall back to
        // empty strings, so the inputs get a value in any case.
        const { displayName = "", description = "" } = unwrapResultOrUndefined(space.get()) ?? {};

        // The written fields come last and win. With "Ops" and "Old" from the platform and {
        // description: "New" } written, this gives "Ops" and "New". A description that was erased
        // is written as "" and wins as well, so the old text doesn't come back.
        return { displayName, description, ...written.get() };
      }),
      getChanges: written.get,
      // Hands over its own field alone. Passing the whole profile would turn the untouched field
      // into a change and overwrite what others wrote there.
      setDisplayName: (displayName: string) => written.set({ displayName }),
      setDescription: (description: string) => written.set({ description }),
      forget: written.forget,
    };
  },
});

export const updateSpaceProfileInjectable = make("update-space-profile", (di) => {
  const change = di.inject(changeSpaceInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);

  return async ({ name }: ShownSpace): Promise<void> => {
    const draft = di.inject(profileDraftInjectable, name);
    // What he leaves as it is, others may have changed meanwhile.
    const changes = draft.getChanges();
    // The object in changes is kept for later, to see whether the user has written on since it was
    // sent.
    const isUpdated = await change(name, "Updating the profile failed", () =>
      di.inject(updateSpaceInjectionToken)({ name, changes }),
    );

    // After a failure the draft stays as it is, so nothing that was typed is lost and the user can
    // try again.
    if (isUpdated) {
      const { space } = di.inject(followedSpaceInjectionToken, name);
      // Answers are compared by identity, so a new answer counts even with the same contents. The
      // changes are compared in the same way: if the user types during the wait, getChanges gives
      // another object than the one sent, and the draft is kept. This relies on the draft being
      // replaced on writing and not altered in place. MobX ends the when by itself after its
      // effect has run once.
      const answerBefore = space.get();
      // Until the platform has told it anew, what he wrote before would show. And he may have written on.
      when(
        () => space.get() !== answerBefore,
        () => draft.getChanges() === changes && draft.forget(),
      );
      // Shown at once. Forgetting the draft may still be waiting for the next answer.
      showSuccess?.("The profile is updated");
    }
  };
});

export const ProfileSection = observer(({ space }: { readonly space: ShownSpace }) => {
  const { profile, setDisplayName, setDescription } = useInject(profileDraftInjectable, space.name);
  // One answer governs the whole section: without the permission the inputs are read-only, the
  // button is disabled and its tooltip says why.
  const isAllowed = useInject(mayInSpaceInjectionToken)(space, Actions.PatchSpace);
  const privacyPolicy = useInject(buildSettingInjectionToken, "OSTREL_PRIVACY_NOTICE");
  const updateProfile = useInject(updateSpaceProfileInjectable);
  // isUpdating keeps the button disabled during a request, so the same changes aren't sent twice
  // by a double click.
  const [isUpdating, update] = useAsyncTracking(() => updateProfile(space));
  const [nameId, descriptionId] = [useId(), useId()];
  // Reading the computed value here makes the section follow both the typing and new answers from
  // the platform.
  const { displayName, description } = profile.get();

  // With an empty display name the placeholder shows the name of the space. The sentence about
  // privacy appears just where the setting gives an address for it.
  return (
    <Section
      id="information"
      title="Profile"
      hint="This is the public profile of your space. Information in here may be displayed publicly to other users."
    >
      <Setting title="Display name" inputId={nameId}>
        <Input
          id={nameId}
          theme="round-black"
          placeholder={space.name}
          value={displayName}
          readOnly={!isAllowed}
          onChange={setDisplayName}
        />
      </Setting>
      <Setting title="Description" inputId={descriptionId}>
        <Input
          id={descriptionId}
          theme="round-black"
          multiLine
          rows={3}
          value={description}
          readOnly={!isAllowed}
          onChange={setDescription}
        />
      </Setting>
      <P $font={{ size: "xs", lineHeight: "normal" }} $color="textMuted">
        All of the fields on this page are optional and can be deleted at any time, and by filling
        them out, you're giving us consent to share this data wherever your space profile appears.
        {privacyPolicy && (
          <>
            {" Please see our\u00a0"}
            <BrowserLink to={privacyPolicy}>privacy policy</BrowserLink>
            {"\u00a0to learn more about how we use this information."}
          </>
        )}
      </P>
      <Div $flex>
        <PrimaryButton
          $enabled={isAllowed && !isUpdating}
          $tooltip={
            isAllowed ? undefined : "Cannot update space profile due to missing permissions!"
          }
          $onClick={update}
        >
          Update Profile
        </PrimaryButton>
      </Div>
    </Section>
  );
});
