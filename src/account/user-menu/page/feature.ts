/*
 * Splits the account's part of the window into a small feature for avatars and a larger one for
 * signing in and out, which depends on the first. Modules are handed over as namespaces, so only
 * what they export can be registered.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { platformStatusFeature } from "#account/status/feature.ts";
import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronFeature } from "#core/desktop-operations/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { useCopyFeature } from "#ui/components/copying/feature.ts";
import * as currentUser from "./current-user.ts";
import * as lostTexts from "./lost-texts.ts";
import * as signIn from "./sign-in.ts";
import * as signInButton from "./sign-in-button.tsx";
import * as tellRefusal from "./tell-refusal.ts";
import * as userAvatar from "./user-avatar.tsx";
import * as userMenu from "./user-menu.tsx";

/** Shows who somebody is. */
export const userAvatarFeature = getFeature({
  id: "user-avatar",
  // The timers are needed because the image is fetched anew at an interval. Whoever wants just a
  // picture can depend on this feature without getting the menu or the sign-in button.
  register: (di) => registerInjectablesFromModules(di, [userAvatar]),
  dependencies: [ostrelPlatformClientRendererFeature, timersFeature],
});

/** Lets the user sign in, see who they are, and sign out. */
export const ostrelIdAuthFeature = getFeature({
  id: "ostrel-id-auth",
  // The lost texts belong here because signing in and signing out both ask about them before they
  // go on.
  register: (di) =>
    registerInjectablesFromModules(di, [
      currentUser,
      lostTexts,
      signIn,
      signInButton,
      tellRefusal,
      userMenu,
    ]),
  dependencies: [
    electronFeature,
    messagingFeature,
    ostrelIdWindowFeature,
    ostrelPlatformConfigFeature,
    platformStatusFeature,
    tellingTelemetryFeature,
    useCopyFeature,
    userAvatarFeature,
  ],
});
