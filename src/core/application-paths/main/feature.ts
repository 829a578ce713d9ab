/*
 * Joins the shared folder definitions with main's side of the state: the start-up step that
 * settles it, and the listener that answers windows. Messaging is needed for that listener, and
 * the desktop shell's feature for reading and setting the named paths.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationFeatureForElectronMain } from "#core/processes/main/feature.ts";
import { appPathsFeature } from "../feature.ts";
import * as contracts from "./contracts.ts";
import * as state from "./state.ts";

/** Settles where the application's folders are, and tells the windows. */
export const appPathsSetupMainFeature = getFeature({
  id: "app-paths-setup-main",
  register: (di) => registerInjectablesFromModules(di, [contracts, state]),
  dependencies: [
    appPathsFeature,
    messagingFeature,
    electronMainFeature,
    applicationFeatureForElectronMain,
  ],
});
