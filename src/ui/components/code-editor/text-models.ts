import type { editor } from "monaco-editor/editor/editor.api.js";
import { getLineEdits } from "./line-edits.ts";
import { getLoadedMonaco, type Monaco } from "./load-monaco.ts";

// The text under an id outlives the editor that shows it, with what was undone and where the user was in it.

const viewStates = new Map<string, editor.ICodeEditorViewState>();

const getAddress = ({ Uri }: Monaco, id: string) => Uri.from({ scheme: "text", path: `/${id}` });

/** The text under an id. What is given is taken only if there is none yet. */
export const getTextModel = (
  monaco: Monaco,
  id: string,
  text: string | undefined,
  language: string,
): editor.ITextModel => {
  const address = getAddress(monaco, id);

  return (
    monaco.editor.getModel(address) ?? monaco.editor.createModel(text ?? "", language, address)
  );
};

const getEdits = (model: editor.ITextModel, text: string) => {
  const lineEdits = getLineEdits(model.getLinesContent(), text.split("\n"));
  const reachesEnd = lineEdits.some(({ end }) => end >= model.getLineCount());

  return reachesEnd
    ? [{ range: model.getFullModelRange(), text }]
    : lineEdits.map(({ start, end, lines }) => ({
        range: {
          startLineNumber: start + 1,
          startColumn: 1,
          endLineNumber: end + 1,
          endColumn: 1,
        },
        text: lines.map((line) => `${line}\n`).join(""),
      }));
};

/** Replaces the text under an id by one that the user has not typed. He can undo it. */
export const replaceText = (id: string, text: string): void => {
  const monaco = getLoadedMonaco();
  const model = monaco?.editor.getModel(getAddress(monaco, id));

  if (model && model.getValue() !== text) {
    model.pushStackElement();
    model.pushEditOperations([], getEdits(model, text), () => null);
    model.pushStackElement();
  }
};

/**
 * Forgets the text under an id, and where the user was in it. Call it when the tab or dialog that showed the
 * text is closed: otherwise the next one with that id shows it again, secrets included.
 */
export const disposeOfTextModel = (id: string): void => {
  const monaco = getLoadedMonaco();

  if (!monaco) {
    return;
  }

  const models = [id, getOriginalId(id)].map((each) =>
    monaco.editor.getModel(getAddress(monaco, each)),
  );

  // Unlike other editors, a comparison that is still there can't do without its texts.
  for (const comparison of monaco.editor.getDiffEditors()) {
    if (models.some((model) => model && model === comparison.getModel()?.modified)) {
      comparison.setModel(null);
    }
  }

  for (const model of models) {
    viewStates.delete(String(model?.uri));
    model?.dispose();
  }
};

/** In a comparison, the text that can't be changed stands under an id of its own. */
export const getOriginalId = (id: string) => `${id}/original`;

/** Keeps where the user is in the text that an editor shows now. */
export const saveViewState = (shown: editor.ICodeEditor): void => {
  const state = shown.saveViewState();
  const model = shown.getModel();

  if (state && model) {
    viewStates.set(String(model.uri), state);
  }
};

export const restoreViewState = (shown: editor.ICodeEditor): void => {
  const state = viewStates.get(String(shown.getModel()?.uri));

  if (state) {
    // The editor would highlight words as they once were.
    const { "editor.contrib.wordHighlighter": _, ...contributionsState } = state.contributionsState;
    shown.restoreViewState({ ...state, contributionsState });
  }
};
