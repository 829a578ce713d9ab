/*
 * Bundles the search for the folders, the guard that lets work run once and the startup hook that
 * joins them. The navigator supplies the tree and the opening of nodes, and persisted state
 * remembers that the work was done.
 */
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as expandFolders from "./expand-folders.ts";
import * as onceAcrossRestarts from "./once-across-restarts.ts";
import * as startup from "./startup.ts";

/** Opens the folders of clusters when the application is first used. */
export const initialNavigatorExpansionFeature = getFeature({
  id: "initial-navigator-expansion",
  register: (di) =>
    registerInjectablesFromModules(di, [expandFolders, onceAcrossRestarts, startup]),
  dependencies: [applicationFeature, navigatorFeature, persistedStateFeature],
});
