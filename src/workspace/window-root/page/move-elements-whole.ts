type Insert = (this: Node, node: Node, before: Node | null) => Node;

const isMove = (parent: Node, node: Node): parent is Element =>
  parent instanceof Element &&
  (node instanceof Element || node instanceof CharacterData) &&
  parent.isConnected &&
  node.isConnected &&
  parent.ownerDocument === node.ownerDocument;

/** Selects the text again that the user has selected in a node. */
const getReselect = (node: Node) => {
  const selection = getSelection();
  const { anchorNode, anchorOffset = 0, focusNode, focusOffset = 0 } = selection ?? {};
  // That of a field is its own, and from outside an empty one.
  const isEmpty = anchorNode === focusNode && anchorOffset === focusOffset;

  if (
    anchorNode &&
    focusNode &&
    !isEmpty &&
    [anchorNode, focusNode].every((end) => node.contains(end))
  ) {
    return () => selection?.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset);
  }

  return undefined;
};

/**
 * Has elements of this page keep their focus, selected text, open menus and loaded frames when they get another place.
 * React takes them out of the page for that, and all of it would be gone.
 */
export const moveElementsWhole = (): void => {
  const { appendChild, insertBefore } = Node.prototype;

  const move = (insert: Insert): Insert =>
    function (node, before) {
      if (!isMove(this, node)) {
        return insert.call(this, node, before);
      }

      const reselect = getReselect(node);
      this.moveBefore(node, before);
      reselect?.();

      return node;
    };

  Object.assign(Node.prototype, {
    insertBefore: move(insertBefore as Insert),
    appendChild: move(appendChild as Insert),
  });
};
