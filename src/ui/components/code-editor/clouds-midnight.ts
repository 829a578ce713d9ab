/*
 * Describes a dark theme for the Monaco editor and offers it under the token for custom themes.
 * Colours are kept as a table from colour to scopes, which is unfolded into one rule for each
 * scope when the theme is instantiated.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { customMonacoThemeInjectionToken } from "./contracts.ts";

/**
 * Keys are hexadecimal digits without "#", as Monaco's token rules take them. The most specific
 * scope wins: "keyword.operator" gets "4b4b4b", although "keyword" has "927c5d". A scope should
 * stand under one colour only, as two rules for it would compete.
 */
const scopesByColor: Readonly<Record<string, readonly string[]>> = {
  "3c403b": ["comment"],
  "5d90cd": ["string"],
  "46a609": ["constant.numeric"],
  "39946a": ["constant.language"],
  "927c5d": ["keyword", "support.constant.property-value", "constant.other.color"],
  "366f1a": ["keyword.other.unit"],
  a46763: ["entity.other.attribute-name.html"],
  "4b4b4b": ["keyword.operator"],
  e92e2e: [
    "storage",
    "meta.selector.css",
    "entity.name.tag.css",
    "entity.other.attribute-name.id.css",
    "entity.other.attribute-name.class.css",
    "support.function",
    "punctuation.section.embedded",
  ],
  "858585": ["entity.other.inherited-class"],
  "606060": ["entity.name.tag", "entity.other.attribute-name", "punctuation.definition.tag"],
  a165ac: [
    "constant.character.entity",
    "support.class.js",
    "constant.other.color.rgb-value.css",
    "support.constant.property-value.css",
  ],
  "616161": ["meta.property-name.css"],
};

/** The editor's theme for the application's dark one. */
export const cloudsMidnightThemeInjectable = getInjectable({
  id: "clouds-midnight-theme",
  injectionToken: customMonacoThemeInjectionToken,
  // What the rules don't name is inherited from "vs-dark". The entry for "comment" becomes `{
  // token: "comment", foreground: "3c403b" }`. Unlike the rules, `colors` needs the "#", and two
  // more digits there set the opacity.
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
    },
  }),
});
