/*
 * Registers the injectables of the confirmed actions module as one feature. Its dependencies stand
 * for what those injectables ask for: the display name of a cluster, the confirm dialog and the
 * timers.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterAppearanceStateFeature } from "#kube/clusters/appearance/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import * as confirmedAction from "./confirmed-action.tsx";

/** Lets actions on objects ask the user first. */
export const confirmedActionsFeature = getFeature({
  id: "confirmed-actions",
  register: (di) => registerInjectablesFromModules(di, [confirmedAction]),
  dependencies: [clusterAppearanceStateFeature, confirmDialogFeature, timersFeature],
});
