/*
 * Gathers the ways of watching and pasting kubeconfigs into one feature: the connector table and
 * its dialog, the menu, the paste dialog with its submit step, the path picking and the welcome
 * items.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import { integrationConnectorCommonFeature } from "#ui/components/connector-tables/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import * as connector from "./connector.tsx";
import * as connectorDialog from "./connector-dialog.tsx";
import * as menu from "./menu.tsx";
import * as paste from "./paste.ts";
import * as pasteDialog from "./paste-dialog.tsx";
import * as pickPaths from "./pick-paths.ts";
import * as welcomeItems from "./welcome-items.tsx";

/** Lets users add clusters by their kubeconfigs. */
export const addKubeconfigsFeature = getFeature({
  id: "add-kubeconfigs",
  // The dependencies below match what these modules inject or render, such as modals, the code
  // editor, file writing and the user preferences. A module that starts to use tokens of another
  // feature needs that feature added there as well.
  register: (di) =>
    registerInjectablesFromModules(di, [
      connector,
      connectorDialog,
      menu,
      paste,
      pasteDialog,
      pickPaths,
      welcomeItems,
    ]),
  dependencies: [
    modalStackFeature,
    dropDownMenuFeature,
    integrationConnectorCommonFeature,
    electronRendererFeature,
    monacoEditorFeature,
    fsFeature,
    userPreferencesFeature,
  ],
});
