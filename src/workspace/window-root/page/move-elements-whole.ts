type Insert = (this: Node, node: Node, before: Node | null) => Node;

const isMove = (parent: Node, node: Node): parent is Element =>
  parent instanceof Element &&
  (node instanceof Element || node instanceof CharacterData) &&
  parent.isConnected &&
  node.isConnected &&
  parent.ownerDocument === node.ownerDocument;

/**
 * Has elements of this page keep their focus, open menus and loaded frames when they get another place. React takes
 * them out of the page for that, and all of it would be gone.
 */
export const moveElementsWhole = (): void => {
  const { appendChild, insertBefore } = Node.prototype;

  const move = (insert: Insert): Insert =>
    function (node, before) {
      if (!isMove(this, node)) {
        return insert.call(this, node, before);
      }

      this.moveBefore(node, before);

      return node;
    };

  Object.assign(Node.prototype, {
    insertBefore: move(insertBefore as Insert),
    appendChild: move(appendChild as Insert),
  });
};
