import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import * as menu from "./menu.tsx";
import * as paste from "./paste.ts";
import * as pasteDialog from "./paste-dialog.tsx";
import * as pickPaths from "./pick-paths.ts";

/** Lets users add clusters by their kubeconfigs. */
export const addKubeconfigsFeature = getFeature({
  id: "add-kubeconfigs",
  register: (di) => registerInjectablesFromModules(di, [menu, paste, pasteDialog, pickPaths]),
  dependencies: [
    modalStackFeature,
    dropDownMenuFeature,
    electronRendererFeature,
    monacoEditorFeature,
    fsFeature,
    userPreferencesFeature,
  ],
});
