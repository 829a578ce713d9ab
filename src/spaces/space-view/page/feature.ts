/*
 * Puts the space view together as one feature. It imports the modules beside it as whole
 * namespaces, hands them to the container in register(), and lists the features they build on,
 * such as timers, messaging, permissions and modals. A new module takes part only when it is both
 * imported here and added to the list in register(), and a feature that it newly relies on belongs
 * under dependencies.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { permissionsFeature } from "#account/permissions/feature.ts";
import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { userAvatarFeature } from "#account/user-menu/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { computedIntervalFeature, timersFeature } from "#core/timers/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { confirmDialogFeature, modalFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { tabsInWindowsFeature } from "#workspace/tabs-in-windows/page/feature.ts";
import * as changeSpace from "./change-space.ts";
import * as invitationMenu from "./invitation-menu.tsx";
import * as invite from "./invite.tsx";
import * as members from "./members.tsx";
import * as newTeam from "./new-team.tsx";
import * as profile from "./profile.tsx";
import * as space from "./space.ts";
import * as tab from "./tab.tsx";

/** Shows spaces, and lets their members look after them. */
export const spaceViewFeature = getFeature({
  id: "space-view",
  // The helper gets modules rather than single injectables, so changeSpaceInjectable, for one, is
  // reached through its module and not named here. What a module needs at run time is injected by
  // token, which is why the order of this list follows the alphabet and not who uses whom.
  register: (di) =>
    registerInjectablesFromModules(di, [
      changeSpace,
      invitationMenu,
      invite,
      members,
      newTeam,
      profile,
      space,
      tab,
    ]),
  dependencies: [
    userAvatarFeature,
    ostrelIdFeature,
    ostrelPlatformConfigFeature,
    computedIntervalFeature,
    confirmDialogFeature,
    dropDownMenuFeature,
    mainViewSplitScreenFeature,
    messagingFeature,
    modalFeature,
    modalStackFeature,
    ostrelPlatformClientRendererFeature,
    ostrelSpacesFeature,
    permissionsFeature,
    selectFeature,
    tabsInWindowsFeature,
    tellingTelemetryFeature,
    timersFeature,
  ],
});
