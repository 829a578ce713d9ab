import type { editor } from "monaco-editor/editor/editor.api.js";
import type { EditorHandle } from "./contracts.ts";

/** What others do with an editor, which comes and goes. */
export const getHandle = (getEditor: () => editor.ICodeEditor | null): EditorHandle => ({
  focus: () => getEditor()?.focus(),
  getAction: (id) => getEditor()?.getAction(id) ?? null,
  getContribution: (id) => getEditor()?.getContribution(id) ?? null,
  trigger: (source, handlerId, payload) => getEditor()?.trigger(source, handlerId, payload),
});
