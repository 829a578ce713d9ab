/*
 * Connects the rows of spaces to the catalog's hooks: creating a space from the root folder,
 * opening one by double click, and choosing the name to display. A new space is first created on
 * the platform, then a refresh is requested, and then the navigator is told to reveal it by the id
 * that the platform returned.
 */
import { createSpaceInjectionToken } from "#account/platform/contracts.ts";
import {
  entityDisplayNameRegistrationInjectionToken,
  onEntityCreateRegistrationInjectionToken,
  onEntityDoubleClickRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import { revealNewEntityInjectionToken } from "#catalog/navigator/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import {
  type OstrelSpaceSpec,
  ostrelSpaceKind,
  ostrelSpacesRootKind,
  refreshSpacesChannel,
} from "#spaces/catalog/contracts.ts";
import { openSpaceInjectionToken } from "#spaces/space-view/contracts.ts";

export const createSpaceRegistrationInjectable = getInjectable({
  id: "create-ostrel-space",
  injectionToken: onEntityCreateRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpacesRootKind,
    tooltip: "Create space",
    // The parent is ignored, since new spaces are all created as the kind "Team" whatever row they
    // start from. If the creation fails, the await throws, so neither the refresh nor the reveal
    // happens and the caller gets the error.
    onCreate: async (_parent, name = "") => {
      const { id } = await di.inject(createSpaceInjectionToken)({ name, kind: "Team" });
      di.inject(sendMessageToChannelInjectionToken)(refreshSpacesChannel);
      // The field for its name goes first.
      void di.inject(revealNewEntityInjectionToken)(ostrelSpaceKind, id);
    },
  }),
});

export const openSpaceOnDoubleClickInjectable = getInjectable({
  id: "open-ostrel-space-on-double-click",
  injectionToken: onEntityDoubleClickRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceKind,
    // Opens by metadata.name, not by the displayed name, which may differ.
    onClick: ({ target }) => di.inject(openSpaceInjectionToken)(target.metadata.name),
  }),
});

export const spaceDisplayNameInjectable = getInjectable({
  id: "ostrel-space-display-name",
  injectionToken: entityDisplayNameRegistrationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceKind,
    // With a displayName of "Team A" and the name "team-a", the row reads "Team A"; without the
    // former it reads "team-a".
    getDisplayName: ({ metadata, spec }) =>
      (spec as OstrelSpaceSpec | undefined)?.displayName || metadata.name,
  }),
});
