/** Leaves the browser's context menu, which is all about pages and links, to text alone. */
export const keepToText = (event: Event) => {
  const [target] = event.composedPath();
  const selection = getSelection();
  const isText =
    target instanceof Element &&
    (target.matches(":read-write, input[readonly], textarea") ||
      (selection?.type === "Range" && selection.containsNode(target, true)));

  if (!isText) {
    event.preventDefault();
  }
};
