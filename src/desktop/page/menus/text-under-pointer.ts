import type { TextUnderPointer } from "../../menus/shown-menu.ts";

const found = new WeakMap<Event, TextUnderPointer | undefined>();

const hasSelectedPart = (field: Element) =>
  field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
    ? field.selectionStart !== field.selectionEnd
    : getSelection()?.type === "Range";

const find = (event: Event): TextUnderPointer | undefined => {
  const [target] = event.composedPath();

  if (!(target instanceof Element)) {
    return undefined;
  }

  if (target.matches(":read-write, input[readonly], textarea")) {
    return { isEditable: target.matches(":read-write"), isSelected: hasSelectedPart(target) };
  }

  const selection = getSelection();

  return selection?.type === "Range" && selection.containsNode(target, true)
    ? { isEditable: false, isSelected: true }
    : undefined;
};

/**
 * The text that the user clicks, if it is one. Only who listens inside one of our dialogs can tell: others find
 * what that has found.
 */
export const findText = (event: Event): TextUnderPointer | undefined => {
  if (!found.has(event)) {
    found.set(event, find(event));
  }

  return found.get(event);
};
