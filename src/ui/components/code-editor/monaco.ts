// The editor itself, in a bundle of its own that is loaded with the first text. Import it only by
// `load-monaco.ts`, and its types.

import "monaco-editor/features/register.all.js";
import "monaco-editor/languages/definitions/yaml/register.js";

// biome-ignore lint/performance/noBarrelFile: it is what the bundle gives
export { editor, KeyCode, KeyMod, Uri } from "monaco-editor/editor/editor.api.js";
