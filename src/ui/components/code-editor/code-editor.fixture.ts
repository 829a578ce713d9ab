/*
 * Registers the code editors with fixed settings and a fixed theme, so that tests can render them
 * without stored preferences. The settings are observable boxes, as the editors expect to read and
 * follow them, and two of them are exported for tests to change.
 */
import { computed, observable } from "mobx";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { monacoSettingsInjectionToken } from "./contracts.ts";
import {
  createMonacoDiffEditorInjectable,
  createMonacoEditorInjectable,
} from "./create-editors.ts";
import { cloudsMidnightThemeInjectable, lightEditorThemeInjectable } from "./editor-themes.ts";
import { MonacoDiffEditor } from "./monaco-diff-editor.tsx";
import { MonacoEditor } from "./monaco-editor.tsx";

/**
 * Shared by whatever imports this module, so a changed value lasts until it is set back.
 */
export const fontSize = observable.box(12);
export const tabSize = observable.box(2);

/** The editors, without the preferences that they otherwise follow. */
export const editorsFeature = getFeature({
  id: "editors",
  // The name in `monacoTheme` must be that of a registered editor theme, here the one of
  // `cloudsMidnightThemeInjectable`. The active theme has no other property, which the cast hides
  // from the type checker: code that reads its `colors` gets undefined.
  register: (di) =>
    di.register(
      cloudsMidnightThemeInjectable,
      createMonacoDiffEditorInjectable,
      createMonacoEditorInjectable,
      lightEditorThemeInjectable,
      MonacoDiffEditor,
      MonacoEditor,
      provide(monacoSettingsInjectionToken, () => ({
        lineNumbers: observable.box("on" as const),
        tabSize,
        fontSize,
        fontFamily: observable.box("monospace"),
        minimapSide: observable.box("right" as const),
        minimapEnabled: observable.box(true),
      })),
      provide(activeThemeInjectionToken, () =>
        computed(() => ({ monacoTheme: "clouds-midnight" }) as never),
      ),
    ),
});
