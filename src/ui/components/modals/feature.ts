/*
 * Bundles what modals need from the container into features. Some register stylesheets one by one,
 * others hand over whole modules of injectables. They build on each other: the confirm dialog's
 * feature depends on the dialog's, and that one on the modal's, so whoever names the first also
 * names the styles of the layer beneath it.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as confirmDialog from "./confirm-dialog.tsx";
import * as confirmDialogState from "./confirm-dialog-state.ts";
import { dialogStylesheet } from "./dialog.tsx";
import { logsDialogStylesheet } from "./logs-dialog.tsx";
import { fullScreenModalStylesheet, modalStylesheet } from "./modal.tsx";
import * as primitives from "./primitives.tsx";
import * as runAnswer from "./run-answer.tsx";

export const modalFeature = getFeature({
  id: "modal",
  // The layer has a stylesheet apart from the box, since a window dialog uses the layer without
  // the box.
  register: (di) => di.register(fullScreenModalStylesheet, modalStylesheet),
});

export const dialogFeature = getFeature({
  id: "dialog-feature",
  register: (di) => di.register(dialogStylesheet, logsDialogStylesheet),
  dependencies: [elementComponentFeature, modalFeature],
});

/** Shown by the window's root, which depends on it. */
export const confirmDialogFeature = getFeature({
  id: "confirm-dialog-feature",
  // Only exports are in a module namespace, so an injectable must stay exported to be found here.
  register: (di) =>
    registerInjectablesFromModules(di, [confirmDialog, confirmDialogState, runAnswer]),
  dependencies: [buttonFeature, dialogFeature, errorBoundaryFeature, iconFeature, loggerFeature],
});

/**
 * There is no stylesheet here, because the primitives get their looks from props of the elements.
 */
export const modalPrimitivesFeature = getFeature({
  id: "modal-primitives",
  register: (di) => registerInjectablesFromModules(di, [primitives]),
  dependencies: [buttonFeature, elementComponentFeature],
});
