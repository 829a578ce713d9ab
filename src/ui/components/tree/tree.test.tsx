/*
 * Checks the tree in a real browser, since scrolling, layout and focus are what matters here. Each
 * test gets its own tree from setUp, then drives it through the TreeApi or replaces the data, and
 * looks at the rows that result. Checks of the document mostly wait, as the drawing follows the
 * state with a delay.
 */
import { action, observable } from "mobx";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { render } from "vitest-browser-react";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import { Tree, type TreeNodeProps, type TreeRowProps } from "./tree.tsx";
import { TreeApi } from "./tree-api.ts";

const rowHeight = 20;

const toNode = (id: string, parentId: string, ...children: Composite<string>[]) => ({
  id,
  parentId,
  value: id,
  children,
});

/**
 * The nodes at the top name a parent too, because TreeApi takes a node without one to be open
 * already.
 */
const many = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, index) => toNode(`${prefix}-${index}`, "root"));

const Row = ({ attrs, innerRef, node, children }: TreeRowProps<string>) => (
  <div {...attrs} ref={innerRef} data-testid={node.id}>
    {children}
  </div>
);

const Node = ({ node }: TreeNodeProps<string>) => node.value;

const setUp = async (children: Composite<string>[]) => {
  // Without deep, MobX watches only the replacement of the whole value, and the nodes stay plain
  // objects.
  const data = observable.box({ id: "root", value: "root", children }, { deep: false });
  const openNodes = observable.set<string>();
  const opened: string[] = [];
  const tree = new TreeApi<string>({
    tree: data,
    openNodes,
    isLeaf: ({ id }) => !id.startsWith("folder"),
    onOpen: ({ id }) => opened.push(id),
  });
  // A box of 200 pixels has room for ten rows of 20, so most rows of a long list are not in the
  // document.
  const screen = await render(
    <Tree
      tree={tree}
      height={200}
      width={200}
      rowHeight={rowHeight}
      indentStep={10}
      overscan={2}
      Row={Row}
      Node={Node}
    />,
  );

  return {
    tree,
    screen,
    opened,
    setChildren: action((next: Composite<string>[]) =>
      data.set({ id: "root", value: "root", children: next }),
    ),
    // Measured from the window and not from the list, so it changes when a row shifts on the
    // screen.
    topOf: (id: string) => screen.getByTestId(id).element().getBoundingClientRect().top,
  };
};

it("shows what is in open nodes, and opens them to scroll to one", async () => {
  const inner = toNode("folder-inner", "folder-outer", toNode("leaf", "folder-inner"));
  const { tree, screen, opened } = await setUp([
    toNode("folder-outer", "root", inner),
    ...many("other", 300),
  ]);
  expect(tree.visibleNodes.slice(0, 2).map(({ id }) => id)).toEqual(["folder-outer", "other-0"]);

  await tree.scrollTo("other-250");
  await expect.element(screen.getByTestId("other-250")).toBeInTheDocument();
  expect(screen.getByTestId("folder-outer").query()).toBeNull();

  // The leaf is not among the visible nodes yet, so scrollTo must open both folders, the outer one
  // first. Its level is 2, counted from 0, which makes an aria-level of 3.
  await tree.scrollTo("leaf");
  await expect.element(screen.getByTestId("leaf")).toHaveAttribute("aria-level", "3");
  expect(opened).toEqual(["folder-outer", "folder-inner"]);
});

it("keeps the focus on a row that is scrolled away", async () => {
  const { tree, screen } = await setUp(many("row", 100));
  tree.focus("row-3");
  await expect.element(screen.getByTestId("row-3")).toHaveFocus();

  await tree.scrollTo("row-90");
  await expect.element(screen.getByTestId("row-90")).toBeInTheDocument();

  // Row 3 is now far outside the drawn range, and is in the document only because it has the
  // focus.
  await expect.element(screen.getByTestId("row-3")).toHaveFocus();
  expect(tree.getNextNode()?.id).toBe("row-4");
});

it.each([
  ["a long tree", 100],
  ["one that needs no scrolling", 5],
])(
  "leaves the row under the pointer where it is while others come and go above, in %s",
  async (_tree, count) => {
    // Five rows take 100 of the 200 pixels, so in that case there is no scrolling that could make
    // up for rows added above.
    const { screen, setChildren, topOf } = await setUp(many("row", count));
    await userEvent.hover(screen.getByTestId("row-4"));
    const top = topOf("row-4");

    // The number rises and falls, so rows both appear and vanish above the pointer. With 30
    // others, row-4 moves from index 4 to 34, which is 600 pixels further down the list.
    for (const others of [3, 30, 10, 0]) {
      setChildren([...many("new", others), ...many("row", count)]);
      // The height tells that the new rows are drawn: 30 others and 100 rows make 2600px. Without
      // this wait the position could be that of the old drawing.
      await expect
        .poll(() => screen.getByRole("tree").element().firstElementChild)
        .toHaveStyle({ height: `${(others + count) * rowHeight}px` });
      expect(topOf("row-4")).toBe(top);
    }
  },
);

it("passes the focus on when its row goes", async () => {
  const { tree, screen, setChildren } = await setUp(many("row", 5));
  tree.focus("row-2");
  await expect.element(screen.getByTestId("row-2")).toHaveFocus();

  setChildren(many("row", 5).filter(({ id }) => id !== "row-2"));

  // Row 3 has taken over the index of the row that went.
  await expect.element(screen.getByTestId("row-3")).toHaveFocus();
});

it("leaves the focus where it has gone from a row's menu", async () => {
  const { tree, screen, setChildren } = await setUp(many("row", 5));
  tree.focus("row-2");
  await expect.element(screen.getByTestId("row-2")).toHaveFocus();
  const [menuItem, field] = [document.createElement("button"), document.createElement("input")];
  screen.getByTestId("row-2").element().append(menuItem);
  document.body.append(field);
  // The button is inside the row, so the tree does not count this as the focus leaving it.
  menuItem.focus();
  // Nobody is told that the focus has left with it.
  menuItem.remove();
  field.focus();

  // The tree still takes row-2 for the focused one. When that row goes, the focus must not be
  // pulled out of the field.
  setChildren(many("row", 5).filter(({ id }) => id !== "row-2"));
  await expect.element(screen.getByTestId("row-2")).not.toBeInTheDocument();

  expect(document.activeElement).toBe(field);
  field.remove();
});
