/*
 * Gathers the injectables of the dialog modules into one feature, so that registering it provides
 * both the openers and the components that the window shows. The features it depends on cover what
 * the forms use: inputs, the namespace selector and the details panel.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { namespaceSelectorFeature } from "#resources/lists/namespaces/page/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import * as bindingDialogs from "./binding-dialogs.tsx";
import * as namedObjectDialogs from "./named-object-dialogs.tsx";
import * as quotaDialog from "./quota-dialog.tsx";
import * as secretDialog from "./secret-dialog.tsx";

/** Dialogs in which users create objects without writing them in YAML. */
export const createDialogsFeature = getFeature({
  id: "create-dialogs",
  // Another module of dialogs has to be added to this list to be registered with the feature.
  register: (di) =>
    registerInjectablesFromModules(di, [
      bindingDialogs,
      namedObjectDialogs,
      quotaDialog,
      secretDialog,
    ]),
  dependencies: [inputFeature, kubeObjectDetailsPanelFeature, namespaceSelectorFeature],
});
