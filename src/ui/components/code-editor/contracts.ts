import type { editor } from "monaco-editor/editor/editor.api.js";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Colours of the editor, under a name that themes of the application refer to. */
export type MonacoTheme = editor.IStandaloneThemeData & { readonly name: string };

export const customMonacoThemeInjectionToken = getInjectionToken2<() => MonacoTheme>({
  id: "custom-monaco-theme-token",
  cardinality: "zero-or-many",
})();

/** A handle by which the toolbar of a tab works with the editor in it. Without an editor, nothing happens. */
export type EditorHandle = {
  readonly focus: () => void;
  readonly getAction: (id: string) => editor.IEditorAction | null;
  readonly getContribution: <Contribution extends editor.IEditorContribution>(
    id: string,
  ) => Contribution | null;
  readonly trigger: (source: string | null, handlerId: string, payload?: unknown) => void;
};

type Reactive<Value> = { readonly get: () => Value };

/** How the user wants texts to be shown. */
export type MonacoSettings = {
  readonly lineNumbers: Reactive<editor.LineNumbersType>;
  readonly tabSize: Reactive<number>;
  readonly fontSize: Reactive<number>;
  readonly fontFamily: Reactive<string>;
  readonly minimapSide: Reactive<"left" | "right">;
  readonly minimapEnabled: Reactive<boolean>;
};

export const monacoSettingsInjectionToken =
  getServiceInjectionToken<MonacoSettings>("monaco-settings");
