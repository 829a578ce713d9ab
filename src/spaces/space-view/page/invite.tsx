/*
 * Runs the dialog that invites people to a space. Opening it stores the name of the space, from
 * which the dialog finds the followed space and draws itself once that has loaded. The form writes
 * into a draft kept by space name; the button and the Enter key both lead to
 * sendInvitationInjectable, which reads the same draft. What is typed for one space therefore
 * doesn't turn up in the dialog of another.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useId } from "react";
import {
  createInvitationInjectionToken,
  type invitationEntityKinds,
} from "#account/platform/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Setting } from "#ui/components/layout/setting.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { WindowDialog } from "#ui/components/modals/window-dialog.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { reactApplicationChildInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  changeSpaceInjectionToken,
  followedSpaceInjectionToken,
  openInviteDialogInjectionToken,
  type ShownInvitation,
  type ShownSpace,
} from "../contracts.ts";
import { createDraftOfUser } from "./draft.ts";
import { getInvitationLinkInjectable } from "./invitation-menu.tsx";
import { InvitationsTable, invitationMethodLabels } from "./invitations.tsx";
import { MembersList } from "./members.tsx";

type Method = (typeof invitationEntityKinds)[number];
/**
 * isSending is part of the draft and not of a component, since the form and the button are
 * separate and both can start a sending.
 */
type Draft = { readonly method: Method; readonly invited: string; readonly isSending: boolean };

const emptyDraft: Draft = { method: "directInvite", invited: "", isSending: false };

/**
 * A link needs nobody to be named, so it is ready with an empty text. For the other methods "  "
 * counts as empty. While a request is under way, nothing is ready.
 */
const isReady = ({ method, invited, isSending }: Draft) =>
  !isSending && (method === "weblinkInvite" || invited.trim() !== "");

/** Whom the user is about to invite to a space, by its name. */
export const inviteDraftInjectable = getInjectable({
  id: "space-invite-draft",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The name serves as the key alone: the draft starts out the same for each space.
  instantiate: (di, _spaceName: string) => createDraftOfUser(di, emptyDraft),
});

/**
 * The field of the request that carries the text, by method. For a link it is undefined, and
 * sendInvitationInjectable also takes that as the sign that there is a link to copy.
 */
const invitedFields = {
  directInvite: "invitedUsername",
  emailInvite: "invitedEmail",
  weblinkInvite: undefined,
} as const;

export const sendInvitationInjectable = make("send-space-invitation", (di) => {
  const change = di.inject(changeSpaceInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);
  const copyToClipboard = di.inject(copyToClipboardInjectionToken);

  return async ({ id: spaceId, name }: ShownSpace): Promise<void> => {
    const draft = di.inject(inviteDraftInjectable, name);
    // Taken once, before the request. The success message still needs the text after the draft has
    // been emptied, and typing in the meantime doesn't alter what is sent.
    const { method, invited } = draft.get();
    const field = invitedFields[method];

    // The button is disabled by the same test, but Enter in the input comes here directly. This
    // stops an empty text and a second sending.
    if (!isReady(draft.get())) {
      return;
    }

    // Set before the first await, so that a second call finds it and stops at the test above.
    draft.set({ isSending: true });
    // The rest of this function stands behind the request. If the request throws, the draft isn't
    // emptied and no success is shown, so the user can correct the text and send again.
    await change(name, "Inviting failed", async () => {
      // Spreading undefined adds nothing, so a link is asked for with its kind and space alone.
      // For "directInvite" and " ann " the request gets invitedUsername: "ann".
      const invitation = await di.inject(createInvitationInjectionToken)({
        kind: method,
        spaceId,
        ...(field && { [field]: invited.trim() }),
      });
      draft.set({ invited: "" });

      if (field) {
        showSuccess?.(`${invited.trim()} is invited`);
      } else {
        // The link can't be made earlier, because the id and the key come with the platform's
        // answer.
        copyToClipboard(di.inject(getInvitationLinkInjectable)(invitation as ShownInvitation));
        showSuccess?.("The link is copied. Whoever has it can join the space.");
      }
    });
    // Reached after change has resolved. Until then isReady refuses further sendings.
    draft.set({ isSending: false });
  };
});

/**
 * The order of the labels is the order of the choices. Object.entries gives its keys as plain
 * strings, hence the cast.
 */
const methods = Object.entries(invitationMethodLabels).map(([value, label]) => ({
  value: value as Method,
  label,
}));

type OfSpace = { readonly space: ShownSpace };

const InviteForm = observer(({ space }: OfSpace) => {
  const draft = useInject(inviteDraftInjectable, space.name);
  const sendInvitation = useInject(sendInvitationInjectable);
  const [methodId, invitedId] = [useId(), useId()];
  const { method, invited } = draft.get();
  const isByLink = method === "weblinkInvite";

  // Another method empties the text, since a user name is no e-mail address. The key on the input
  // makes React mount a new one for another method, so that it gets the focus again. For a link
  // there is no input at all.
  return (
    <Div $flex={{ gap: "m" }}>
      <Div $style={{ width: 160 }}>
        <Setting title="Invite by" inputId={methodId}>
          <Select
            id={methodId}
            options={methods}
            value={method}
            onChange={(choice) => choice && draft.set({ method: choice.value, invited: "" })}
          />
        </Setting>
      </Div>
      {!isByLink && (
        <Div $flexChild>
          <Setting title={invitationMethodLabels[method]} inputId={invitedId}>
            <Input
              key={method}
              id={invitedId}
              theme="round-black"
              autoFocus
              type={method === "emailInvite" ? "email" : "text"}
              value={invited}
              blurOnEnter={false}
              onChange={(text) => draft.set({ invited: text })}
              onSubmit={() => sendInvitation(space)}
            />
          </Setting>
        </Div>
      )}
    </Div>
  );
});

/**
 * It reads the draft itself, so typing draws the button and the form anew but not the whole dialog
 * with its members and invitations.
 */
const SendInvitationButton = observer(({ space }: OfSpace) => {
  const draft = useInject(inviteDraftInjectable, space.name).get();
  const sendInvitation = useInject(sendInvitationInjectable);

  return (
    <PrimaryButton $enabled={isReady(draft)} $onClick={() => sendInvitation(space)}>
      {draft.method === "weblinkInvite" ? "Create Link" : "Send Invitation"}
    </PrimaryButton>
  );
});

/** The space that the dialog invites to, by its name. */
export const inviteDialogStateInjectable = make("invite-to-space-dialog-state", (di) => {
  // Undefined means that the dialog is closed. As there is one box, opening the dialog for another
  // space replaces the one that is shown.
  const spaceName = observable.box<string | undefined>(undefined);

  return {
    get: () => {
      // Read inside get, so that an observer that calls get is drawn anew on opening and closing.
      // Without a name no space is looked up, and nothing is followed for a closed dialog.
      const name = spaceName.get();
      const followed =
        name === undefined ? undefined : di.inject(followedSpaceInjectionToken, name);

      return {
        isOpen: followed !== undefined,
        space: followed?.space,
        refreshSpace: followed?.refresh,
      };
    },
    open: (name: string) => {
      // Somebody may have answered an invitation just now.
      di.inject(followedSpaceInjectionToken, name).refresh();
      // The refresh comes before the name is set, so the dialog doesn't start out on an answer
      // that nobody has marked as outdated. The action is needed because callers may be outside
      // one.
      runInAction(() => spaceName.set(name));
    },
    // The draft isn't touched here, so closing the dialog doesn't by itself discard what was
    // typed.
    close: () => runInAction(() => spaceName.set(undefined)),
  };
});

export const openInviteDialogInjectable = provide(
  openInviteDialogInjectionToken,
  (di) => di.inject(inviteDialogStateInjectable).open,
);

/**
 * Without the setting, the sentence with the link is left out and the first one stands alone.
 */
const MoreAboutSpaces = () => {
  const address = useInject(buildSettingInjectionToken, "OSTREL_SPACES_PAGE");

  return (
    <P $font={{ lineHeight: "normal" }}>
      Share this Space with your colleagues to give them access to all the Spaces Catalog Items.
      {address && (
        <>
          {" Find more details about Ostrel Spaces "}
          <BrowserLink to={address}>here</BrowserLink>.
        </>
      )}
    </P>
  );
};

const InviteDialog = observer(() => {
  const { get, close } = useInject(inviteDialogStateInjectable);
  const { isOpen, space } = get();
  const loaded = space?.get();

  // An open dialog stays invisible while its space is loading or where the answer is an error.
  // Since this is an observer, it appears by itself as soon as a good answer is there.
  if (!isOpen || !loaded?.isOk) {
    return null;
  }

  const { value } = loaded;

  // The fallback in the title uses || because a display name can be an empty string, which ??
  // would let through.
  return (
    <WindowDialog close={close} isForUserAlone>
      <TitledModal
        title={`Invite new members to space: ${value.displayName || value.name}`}
        width={90}
        onClose={close}
        action={<SendInvitationButton space={value} />}
        $flex={{ direction: "vertical", gap: "l" }}
      >
        <InviteForm space={value} />
        <Heading.Subsection>Space members and invitations</Heading.Subsection>
        <MembersList space={value} />
        <InvitationsTable space={value} />
        <MoreAboutSpaces />
      </TitledModal>
    </WindowDialog>
  );
});

export const inviteDialogInjectable = getInjectable({
  id: "invite-to-space-dialog",
  injectionToken: reactApplicationChildInjectionToken,
  // Gives the component itself and not an element, so the window root decides where to draw it.
  instantiate: () => InviteDialog,
});
