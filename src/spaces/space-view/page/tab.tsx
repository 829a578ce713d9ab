/*
 * Shows a space in a tab of the main view and steers such tabs from outside. The tab id leads to
 * the followed space, whose observable result both the content and the title read, so both redraw
 * when it changes. Opening a space refreshes it first and then focuses its tab or opens one. When
 * the id of the signed-in user changes, a reaction closes the tabs of this kind.
 */
import { reaction } from "mobx";
import { observer } from "mobx-react";
import { Actions } from "#account/permissions/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { AddIcon, FolderIcon, SpinnerIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import {
  getTabKind,
  parseTabKindId,
  type TabProps,
  useTabIconSize,
} from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { closeTabsEverywhereInjectionToken } from "#workspace/tabs-in-windows/contracts.ts";
import {
  followedSpaceInjectionToken,
  getTitleOfSpace,
  mayInSpaceInjectionToken,
  openSpaceInjectionToken,
  type ShownSpace,
} from "../contracts.ts";
import { InvitationsTable } from "./invitations.tsx";
import { inviteDialogStateInjectable } from "./invite.tsx";
import { MembersList } from "./members.tsx";
import { ProfileSection } from "./profile.tsx";
import { Section } from "./section.tsx";
import { TeamsSection } from "./teams.tsx";

const LoadedSpace = observer(({ space }: { readonly space: ShownSpace }) => {
  const { open: openInviteDialog } = useInject(inviteDialogStateInjectable);
  // The hook gives a function, which is asked at each render whether this space allows the action;
  // without that permission the section gets no button.
  const mayInvite = useInject(mayInSpaceInjectionToken)(space, Actions.CreateInvitation);

  return (
    <>
      <Heading.Page>{getTitleOfSpace(space)}</Heading.Page>
      <ProfileSection space={space} />
      <Section
        id="members"
        title="Members"
        tools={
          mayInvite && (
            <PlainButton Icon={AddIcon} $onClick={() => openInviteDialog(space.name)}>
              Invite
            </PlainButton>
          )
        }
      >
        <MembersList space={space} />
      </Section>
      <TeamsSection space={space} />
      <Section id="invitations" title="Invitations">
        <InvitationsTable space={space} />
      </Section>
    </>
  );
});

/** The id of a space's tab is its name. */
const SpaceContent = observer(({ tabId }: TabProps) => {
  // Undefined until there is a result, then either a success or a failure. The three conditions
  // below exclude each other, so just one of the spinner, the loaded space and the error text is
  // drawn.
  const space = useInject(followedSpaceInjectionToken, tabId).space.get();

  return (
    <Div {...forUserAlone} $height="full" $overflow="auto" $padding="xl">
      <Div
        $flex={{ direction: "vertical", gap: "xxl" }}
        $style={{ maxWidth: 800, marginInline: "auto" }}
      >
        {!space && <SpinnerIcon $size="xl" />}
        {space?.isOk && <LoadedSpace space={space.value} />}
        {space && !space.isOk && (
          <P $textAlign="center">
            {`The space "${tabId}" can't be shown: ${formatUnknownError(space.error)}`}
          </P>
        )}
      </Div>
    </Div>
  );
});

const SpaceTitle = observer(({ tabId }: TabProps) => {
  // While the result is missing or failed, or the display name is empty, the title falls back to
  // the tab id, so it isn't blank during loading.
  const space = useInject(followedSpaceInjectionToken, tabId).space.get();
  const $size = useTabIconSize();

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <FolderIcon $size={$size} />
      <Span $font={{ textOverflow: "ellipsis" }}>
        {unwrapResultOrUndefined(space)?.displayName || tabId}
      </Span>
    </Div>
  );
});

/**
 * Held in a constant because the declaration of the tab and the closing of tabs below must use the
 * same kind.
 */
const spaceTabKind = getTabKind()("space");

export const spaceTab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: spaceTabKind,
  Component: SpaceContent,
  Title: SpaceTitle,
});

/** The next user may not even know of the space. */
export const closingOfSpacesOfSignedOutUser = getInstantInjectableBunch({
  id: "close-spaces-of-signed-out-user",
  run: {
    consumptions: [closeTabsEverywhereInjectionToken, ostrelIdUserIdInjectionToken],
    // A MobX reaction doesn't run its effect for the value it starts with, only for later changes
    // of the user id.
    instantiate: (di) => () => () =>
      reaction(
        () => di.inject(ostrelIdUserIdInjectionToken)().get(),
        (_userId, before) => {
          // Going from undefined to "a" is a sign-in and closes nothing. Going from "a" to
          // undefined, or straight from "a" to "b", closes the tabs.
          if (before !== undefined) {
            // Only the kind is compared and not the tab id, so the tabs of all spaces match. The
            // outcome isn't waited for.
            void di.inject(closeTabsEverywhereInjectionToken)()(
              ({ kind }) => parseTabKindId(kind).kind === spaceTabKind,
            );
          }
        },
      ),
  },
});

/**
 * The refresh comes before the look for a tab, so that a space whose tab is already open is asked
 * for again too, instead of just coming to the front with what it showed before.
 */
export const openSpaceInjectable = provide(openSpaceInjectionToken, (di) => async (tabId) => {
  di.inject(followedSpaceInjectionToken, tabId).refresh();
  const isOpen = await di.inject(spaceTab.tabIsOpen)({ tabId });

  await di.inject(isOpen ? spaceTab.focusTab : spaceTab.openTab)({ tabId });
});
