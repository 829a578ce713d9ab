/*
 * Bundles the code editor for the container as two features: one with the user's settings, and one
 * with the editors, their themes, the components and the stylesheet. The second depends on the
 * first, and on logging and the application's themes, from which the active editor theme is read.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { themeFeature } from "#settings/themes/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import * as createEditors from "./create-editors.ts";
import * as editorThemes from "./editor-themes.ts";
import { MonacoDiffEditor } from "./monaco-diff-editor.tsx";
import { MonacoEditor } from "./monaco-editor.tsx";
import * as settings from "./settings.ts";
import { monacoStylesheet } from "./stylesheet.ts";

export const monacoSettingsFeature = getFeature({
  id: "monaco-settings",
  register: (di) => registerInjectablesFromModules(di, [settings]),
  dependencies: [userPreferencesFeature],
});

export const monacoEditorFeature = getFeature({
  id: "monaco-editor-feature",
  register: (di) => {
    // These belong together: the functions that create editors inject the themes, and define them
    // before the first editor is there.
    registerInjectablesFromModules(di, [createEditors, editorThemes]);
    di.register(MonacoDiffEditor, MonacoEditor, monacoStylesheet);
  },
  dependencies: [loggerFeature, monacoSettingsFeature, themeFeature],
});
