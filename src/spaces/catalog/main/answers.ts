/*
 * Answers in main what windows ask about spaces: messages that want fresh data, requests for a
 * directory, a connection, a permission or a deletion, and an observed list of pending
 * invitations. Refreshing goes through the revisions that the platform queries follow: a handler
 * raises a number, and the queries that are being watched run again by themselves. Deleting a
 * space ends in the same way.
 */
import { computed } from "mobx";
import { Actions } from "#account/permissions/contracts.ts";
import { ostrelPlatformClientInjectionToken } from "#account/platform/main/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import {
  directoryForSharedKubeconfigsInjectionToken,
  isAgentConnectedInjectionToken,
} from "#spaces/share-proxy/main/contracts.ts";
import {
  canDeleteSpaceChannel,
  getDirectoryForKubeConfigsChannel,
  isSpacesClusterDeployedChannel,
  type OstrelSpaceInvitationSpec,
  pendingSpaceInvitationsChannel,
  refreshSpacesChannel,
  refreshSpacesClustersChannel,
  removeSpaceChannel,
} from "../contracts.ts";
import {
  invitationsOfUserInjectable,
  spacesClustersRevisionInjectable,
  spacesRevisionInjectable,
} from "./platform-spaces.ts";

export const refreshSpacesListenerInjectable = getMessageChannelListenerInjectable({
  id: "ask-platform",
  channel: refreshSpacesChannel,
  // The handler is `bump` itself. Spaces and invitations follow this one revision, so a single
  // message renews both.
  getHandler: (di) => di.inject(spacesRevisionInjectable).bump,
});

export const refreshSpacesClustersListenerInjectable = getMessageChannelListenerInjectable({
  id: "ask-platform",
  channel: refreshSpacesClustersChannel,
  // Clusters have a revision of their own, so they are asked for again without the spaces.
  getHandler: (di) => di.inject(spacesClustersRevisionInjectable).bump,
});

export const directoryForKubeConfigsListenerInjectable = getRequestChannelListenerInjectable({
  channel: getDirectoryForKubeConfigsChannel,
  // The directory is injected at each request, not when the listener is made.
  getHandler: (di) => () => di.inject(directoryForSharedKubeconfigsInjectionToken),
});

export const isSpacesClusterDeployedListenerInjectable = getRequestChannelListenerInjectable({
  channel: isSpacesClusterDeployedChannel,
  getHandler: (di) => di.inject(isAgentConnectedInjectionToken),
});

export const canDeleteSpaceListenerInjectable = getRequestChannelListenerInjectable({
  channel: canDeleteSpaceChannel,
  getHandler:
    (di) =>
    async ({ spaceName }) => {
      const { space, permission } = await di.inject(ostrelPlatformClientInjectionToken);
      const userId = di.inject(ostrelIdUserIdInjectionToken).get();

      // With no user the answer is false and the space isn't even fetched, as `&&` stops before
      // the `await`.
      return (
        userId !== undefined &&
        permission.canSpace(Actions.DeleteSpace, await space.getOne({ name: spaceName }), userId)
      );
    },
});

export const removeSpaceListenerInjectable = getRequestChannelListenerInjectable({
  channel: removeSpaceChannel,
  getHandler:
    (di) =>
    async ({ spaceName }) => {
      const { space } = await di.inject(ostrelPlatformClientInjectionToken);
      await space.deleteOne({ name: spaceName });
      // Reached only after the deletion succeeded. If it fails, the handler rejects and the
      // revision stays as it was.
      di.inject(spacesRevisionInjectable).bump();
    },
});

export const pendingSpaceInvitationsObserverInjectable = getComputedChannelObserverInjectable(
  pendingSpaceInvitationsChannel,
  (di) => {
    const userId = di.inject(ostrelIdUserIdInjectionToken);

    return computed(() => {
      const id = userId.get();
      // The id is read inside the computed, so a change of user switches to that user's own list.
      // Without an id nothing is asked.
      const invitations = id ? di.inject(invitationsOfUserInjectable, id).get() : undefined;

      // The list is empty both with nobody signed in and before the first answer, so a window
      // can't tell these apart.
      return (invitations ?? []).map(
        (invitation) => invitation as OstrelSpaceInvitationSpec & { readonly id: string },
      );
    });
  },
);
