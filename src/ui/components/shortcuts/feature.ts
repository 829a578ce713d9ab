import { applicationFeature } from "#core/application/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { getBindingInjectable, listeningToShortcuts } from "./shortcuts.ts";

/** Lets features act on keys and mouse buttons. */
export const keyboardMouseShortcutsFeature = getFeature({
  id: "keyboard-mouse-shortcuts",
  register: (di) => di.register(getBindingInjectable, listeningToShortcuts),
  dependencies: [applicationFeature, utilityFeature, varsFeature],
});
