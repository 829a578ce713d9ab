/*
 * Registers the row holder, the drawing component and the sync that follows the declarations,
 * along with the features they build on. The injectables of a single table are not among them: the
 * sync registers those for each declaration at runtime.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterAppearanceStateFeature } from "#kube/clusters/appearance/feature.ts";
import { itemObjectListFeature } from "#resources/lists/page/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as declaredRows from "./declared-rows.ts";
import * as declaredTable from "./declared-table.tsx";
import * as shownTables from "./shown-tables.ts";

/** Draws the tables that features declare. */
export const declaredTablesFeature = getFeature({
  id: "declared-tables",
  register: (di) => registerInjectablesFromModules(di, [declaredRows, declaredTable, shownTables]),
  dependencies: [clusterAppearanceStateFeature, elementComponentFeature, itemObjectListFeature],
});
