/*
 * Splits the history into two features, so that a window can record where the user has been
 * without also getting the controls. The second depends on the first, as the arrows inject the
 * tokens that the history module provides.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { topBarFeature } from "#workspace/top-bar/page/feature.ts";
import * as arrows from "./arrows.tsx";
import * as history from "./history.ts";
import * as shortcuts from "./shortcuts.ts";

/** Remembers where the user has been in a window. */
export const historyFeature = getFeature({
  id: "history",
  // Only the state and its tokens, which need no other feature.
  register: (di) => registerInjectablesFromModules(di, [history]),
});

/** Lets users go back and forward. */
export const historyNavigationFeature = getFeature({
  id: "history-navigation",
  register: (di) => registerInjectablesFromModules(di, [arrows, shortcuts]),
  dependencies: [
    elementComponentFeature,
    historyFeature,
    iconFeature,
    keyboardMouseShortcutsFeature,
    topBarFeature,
    varsFeature,
  ],
});
