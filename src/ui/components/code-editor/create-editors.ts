/*
 * Creates plain and diff editors in a given element, with the application's themes known to Monaco
 * beforehand. Both functions take the loaded library through one shared step, which defines those
 * registered themes that are not defined yet. They work synchronously and can't wait for the
 * library, so a caller must have it loaded first, as the components do with `useMonaco`.
 */
import type { editor } from "monaco-editor/editor/editor.api.js";
import type { Di } from "#core/container/di.ts";
import { make } from "#core/container/injectable.ts";
import { customMonacoThemeInjectionToken, type MonacoTheme } from "./contracts.ts";
import { getLoadedMonaco } from "./load-monaco.ts";

/** To define one again would draw all editors anew. */
const definedThemes = new WeakSet<MonacoTheme>();

/** The editor knows a theme only once it is defined. */
const getMonacoWithThemes = (di: Pick<Di, "injectMany">) => {
  const monaco = getLoadedMonaco();

  if (!monaco) {
    throw new Error("Tried to create an editor before it is loaded.");
  }

  for (const theme of di.injectMany(customMonacoThemeInjectionToken)) {
    // Compares the theme object, not its name: another object with the same name would be defined
    // again and replace the first.
    if (!definedThemes.has(theme)) {
      definedThemes.add(theme);
      monaco.editor.defineTheme(theme.name, theme);
    }
  }

  return monaco;
};

export const createMonacoEditorInjectable = make(
  "create-monaco-editor",
  (di) =>
    (
      element: HTMLElement,
      options: editor.IStandaloneEditorConstructionOptions,
    ): editor.IStandaloneCodeEditor =>
      getMonacoWithThemes(di).editor.create(element, options),
);

export const createMonacoDiffEditorInjectable = make(
  "create-monaco-diff-editor",
  (di) =>
    (
      element: HTMLElement,
      options: editor.IStandaloneDiffEditorConstructionOptions,
    ): editor.IStandaloneDiffEditor =>
      getMonacoWithThemes(di).editor.createDiffEditor(element, options),
);
