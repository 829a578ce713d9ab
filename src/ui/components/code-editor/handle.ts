/*
 * Lets others hold on to one object while the editor behind it is replaced. The editor is looked
 * up at each call, never stored, so without one `focus` and `trigger` do nothing and the two
 * getters give null.
 */
import type { editor } from "monaco-editor/editor/editor.api.js";
import type { EditorHandle } from "./contracts.ts";

/** A handle for an editor that comes and goes. */
export const getHandle = (getEditor: () => editor.ICodeEditor | null): EditorHandle => ({
  focus: () => getEditor()?.focus(),
  getAction: (id) => getEditor()?.getAction(id) ?? null,
  getContribution: (id) => getEditor()?.getContribution(id) ?? null,
  trigger: (source, handlerId, payload) => getEditor()?.trigger(source, handlerId, payload),
});
