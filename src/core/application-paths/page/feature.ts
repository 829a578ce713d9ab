/*
 * Adds to the shared folder definitions the window's source of the state, which needs messaging
 * because it is a request to main.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { appPathsFeature } from "../feature.ts";
import { appPathsStateInjectable } from "./state.ts";

/** Asks main where the application's folders are. */
export const appPathsSetupRendererFeature = getFeature({
  id: "app-paths-setup-renderer",
  register: (di) => di.register(appPathsStateInjectable),
  dependencies: [appPathsFeature, messagingFeature],
});
