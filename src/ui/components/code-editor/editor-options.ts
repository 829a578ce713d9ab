import { debounce, toMerged } from "es-toolkit";
import { autorun } from "mobx";
import type { editor } from "monaco-editor/editor/editor.api.js";
import { useEffect, useMemo, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { monacoSettingsInjectionToken } from "./contracts.ts";
import { validateText } from "./validators.ts";

export type EditorOptions = editor.IEditorOptions & editor.IGlobalEditorOptions;

/** The options that all editors have in common, unless the caller wants it otherwise. */
export const fixedOptions = {
  automaticLayout: true,
  // Otherwise they end at the edge of a small editor.
  fixedOverflowWidgets: true,
  // A line that ends with the beginning of another word would end with that word.
  acceptSuggestionOnEnter: "off",
  // Who goes through a view or dialog by the keyboard would leave blanks in each text of it.
  tabFocusMode: true,
} as const;

/** The options for a text that is only a part of what its view shows. */
export const embeddedEditorOptions: EditorOptions = {
  minimap: { enabled: false },
  scrollBeyondLastLine: false,
  // The wheel is meant for the view where the text has nothing to scroll.
  scrollbar: { alwaysConsumeMouseWheel: false },
};

type Given = {
  readonly theme?: string | undefined;
  readonly readOnly?: boolean | undefined;
  readonly options?: EditorOptions | undefined;
};

/** Gives the options that the user's settings and the theme make for an editor now, under those of the caller. */
export const useEditorOptions = ({ theme, readOnly = false, options = {} }: Given) => {
  const settings = useInject(monacoSettingsInjectionToken);
  const activeTheme = useInject(activeThemeInjectionToken);

  return (): EditorOptions =>
    toMerged(
      {
        lineNumbers: settings.lineNumbers.get(),
        tabSize: settings.tabSize.get(),
        fontSize: settings.fontSize.get(),
        fontFamily: settings.fontFamily.get(),
        minimap: { side: settings.minimapSide.get(), enabled: settings.minimapEnabled.get() },
        theme: theme ?? activeTheme.get().monacoTheme,
        readOnly,
      },
      options,
    );
};

/** Keeps the options of an editor that is there up to date. */
export const useOptionUpdates = (
  getOptions: () => EditorOptions,
  update: (options: EditorOptions) => void,
  { theme, readOnly, options }: Given,
) => {
  // The options of the caller are often written where the editor is rendered.
  const given = JSON.stringify([theme, readOnly, options]);

  useEffect(() => autorun(() => update(getOptions())), [given]);
};

/** Keeps the tab size of a text as the user has set it: the editor's own for YAML is stronger than its options. */
export const useTabSize = (getModel: () => editor.ITextModel) => {
  const { tabSize } = useInject(monacoSettingsInjectionToken);

  // When a tab is shown again, another text may be there than it had.
  useEffect(
    () => autorun(() => getModel().updateOptions({ tabSize: tabSize.get() })),
    [getModel()],
  );
};

const validationDelay = 250;

/** Gives a function that checks a text once the user pauses, and tells what is wrong. */
export const useValidation = (language: string, onError: (error: string) => void = noop) => {
  const latest = useRef({ language, onError });
  latest.current = { language, onError };

  return useMemo(() => {
    let newest: string;

    return debounce(async (text: string) => {
      newest = text;
      const error = await validateText(latest.current.language, text);

      // Another text may have been checked meanwhile.
      if (error !== undefined && newest === text) {
        latest.current.onError(error);
      }
    }, validationDelay);
  }, []);
};

/** The height in pixels of an editor that has none of its own. */
export const getEditorHeightFromLinesCount = (count: number): number => {
  if (count < 10) {
    return 90;
  }

  return count < 20 ? 180 : 360;
};
