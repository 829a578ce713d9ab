/*
 * Provides the two editor themes, a dark and a light one, under the token from which
 * `create-editors.ts` collects them before it creates an editor. Each extends a theme built into
 * Monaco and states only what differs. The dark one turns a table of colours and their scopes into
 * token rules.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { customMonacoThemeInjectionToken } from "./contracts.ts";

/**
 * Grouped by colour, and turned round below: "7d857b" with "comment" becomes the rule { token:
 * "comment", foreground: "7d857b" }. A rule also holds for longer scopes that begin with its own,
 * unless a more specific one exists, as "keyword.operator" does beside "keyword". Keep each scope
 * under one colour, since two rules for it would compete.
 */
const scopesByColor: Readonly<Record<string, readonly string[]>> = {
  "7d857b": ["comment"],
  "5d90cd": ["string"],
  "46a609": ["constant.numeric"],
  "39946a": ["constant.language"],
  "978060": ["keyword", "support.constant.property-value", "constant.other.color"],
  "489423": ["keyword.other.unit"],
  ac7571: ["entity.other.attribute-name.html"],
  ec4747: [
    "storage",
    "meta.selector.css",
    "entity.name.tag.css",
    "entity.other.attribute-name.id.css",
    "entity.other.attribute-name.class.css",
    "support.function",
    "punctuation.section.embedded",
  ],
  "858585": [
    "keyword.operator",
    "entity.other.inherited-class",
    "entity.name.tag",
    "entity.other.attribute-name",
    "punctuation.definition.tag",
    "meta.property-name.css",
  ],
  a76fb1: [
    "constant.character.entity",
    "support.class.js",
    "constant.other.color.rgb-value.css",
    "support.constant.property-value.css",
  ],
};

/** The editor's theme for the application's dark one. */
export const cloudsMidnightThemeInjectable = getInjectable({
  id: "clouds-midnight-theme",
  injectionToken: customMonacoThemeInjectionToken,
  // The name is what a theme of the application has to give as its `monacoTheme`. Colours in the
  // rules are written without "#", those under `colors` with it.
  instantiate: () => ({
    name: "clouds-midnight",
    base: "vs-dark" as const,
    inherit: true,
    rules: [
      { token: "", background: "191919" },
      ...Object.entries(scopesByColor).flatMap(([foreground, tokens]) =>
        tokens.map((token) => ({ token, foreground })),
      ),
      { token: "invalid", foreground: "ffffff", background: "e92e2e" },
    ],
    colors: {
      "editor.foreground": "#929292",
      "editor.background": "#191919",
      "editor.selectionBackground": "#000000",
      "editor.lineHighlightBackground": "#D7D7D708",
      "editorCursor.foreground": "#7DA5DC",
      "editorWhitespace.foreground": "#BFBFBF",
      "editorLineNumber.dimmedForeground": "#707070",
      "editorBracketHighlight.unexpectedBracket.foreground": "#FF5C5C",
    },
  }),
});

/** The editor's own light theme, with a few colours that are easier to read. */
export const lightEditorThemeInjectable = getInjectable({
  id: "light-editor-theme",
  injectionToken: customMonacoThemeInjectionToken,
  // Takes the name of the built-in theme and so replaces it for whoever asks for "vs". As it
  // inherits and has no rules, the colours of tokens stay those of the base.
  instantiate: () => ({
    name: "vs",
    base: "vs" as const,
    inherit: true,
    rules: [],
    colors: {
      "editorLineNumber.dimmedForeground": "#4F8CA2",
      "editorBracketHighlight.foreground2": "#2B812B",
      "editorBracketHighlight.unexpectedBracket.foreground": "#CC1F1F",
    },
  }),
});
