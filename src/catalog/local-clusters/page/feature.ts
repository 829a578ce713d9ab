/*
 * Registers the folder of local kubeconfigs in the navigator: its kind, its row with the button
 * for adding, and how unreadable kubeconfigs are shown. The dependencies supply the navigator that
 * takes the row, the menu behind the button and the element components.
 */
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as addButton from "./add-button.tsx";
import * as kind from "./kind.ts";
import * as row from "./row.tsx";
import * as unreadableKubeconfigs from "./unreadable-kubeconfigs.tsx";

/** The folder of the user's own kubeconfigs in the navigator. */
export const localClustersNavigatorNodeFeature = getFeature({
  id: "local-clusters-navigator-node",
  register: (di) =>
    registerInjectablesFromModules(di, [addButton, kind, row, unreadableKubeconfigs]),
  dependencies: [dropDownMenuFeature, elementComponentFeature, navigatorFeature],
});
