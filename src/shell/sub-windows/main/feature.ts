/*
 * Gathers the main side of sub-windows into one feature that an application can register as a
 * whole. The modules are imported as namespaces and handed over entire, and the features they rely
 * on for messages, computed channels and persisted state come along as dependencies.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as arrangeWindows from "./arrange-windows.ts";
import * as closedSubWindows from "./closed-sub-windows.ts";
import * as openSubWindows from "./open-sub-windows.ts";
import * as reachSubWindows from "./reach-sub-windows.ts";
import * as spawnSubWindow from "./spawn-sub-window.ts";

/** Opens the sub-windows that windows ask for, and lets every window reach and arrange all windows. */
export const subWindowMainFeature = getFeature({
  id: "sub-window-main",
  // Works from what the modules export, so an injectable that a module keeps to itself isn't
  // registered by this.
  register: (di) =>
    registerInjectablesFromModules(di, [
      arrangeWindows,
      closedSubWindows,
      openSubWindows,
      reachSubWindows,
      spawnSubWindow,
    ]),
  dependencies: [computedChannelFeature, messagingFeature, persistedStateFeature, utilityFeature],
});
