/*
 * Puts together what users can do with spaces in the navigator: menus on spaces and on their
 * clusters, answers to invitations, creating and opening spaces, and the offer of an install
 * command for unreachable clusters. The modules mostly reach other parts of the program through
 * injection tokens, so the dependencies list the features that stand behind those tokens.
 */
import { permissionsFeature } from "#account/permissions/feature.ts";
import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";
import { clusterConnectModalsFeature } from "#spaces/cluster-dialogs/page/feature.ts";
import { spaceViewFeature } from "#spaces/space-view/page/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import * as canDeleteSpace from "./can-delete-space.ts";
import * as clusterMenu from "./cluster-menu.tsx";
import * as invitationRow from "./invitation-row.tsx";
import * as missingAgents from "./missing-agents.ts";
import * as navigatorKinds from "./navigator-kinds.ts";
import * as spaceMenu from "./space-menu.tsx";
import * as spaceRows from "./space-rows.ts";

/** The users' actions on the spaces in the navigator. */
export const spacesNavigatorFeature = getFeature({
  id: "spaces-navigator",
  // Registration works on whole modules. An injectable exported from a listed module needs no
  // further entry, while a new file has to be imported and added to this list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      canDeleteSpace,
      clusterMenu,
      invitationRow,
      missingAgents,
      navigatorKinds,
      spaceMenu,
      spaceRows,
    ]),
  dependencies: [
    ostrelIdFeature,
    clusterConnectModalsFeature,
    confirmDialogFeature,
    messagingFeature,
    navigatorFeature,
    ostrelPlatformClientRendererFeature,
    ostrelSpacesFeature,
    permissionsFeature,
    spaceViewFeature,
  ],
});
