/*
 * Draws the visible nodes of a TreeApi as absolutely placed rows in a scrolling box, keeping in
 * the document just the rows near the visible part and the focused one. Scrolling updates the
 * index of the first row seen, from which the next render takes its range, while the inner element
 * is as high as all rows together, so that the scrollbar fits the whole list. While it is mounted,
 * the component lends the TreeApi a function that scrolls the box, and tells it when the focus
 * enters or leaves.
 */
import { range } from "es-toolkit";
import { computed } from "mobx";
import { observer } from "mobx-react";
import {
  type ComponentType,
  type CSSProperties,
  type FocusEvent,
  type HTMLAttributes,
  type ReactNode,
  type RefObject,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getOffsetOfRows } from "#ui/components/virtual-lists/place-rows.ts";
import type { Alignment, TreeApi, TreeNode } from "./tree-api.ts";
import { useSteadyRows } from "./use-steady-rows.ts";

export type TreeNodeProps<Value> = {
  readonly node: TreeNode<Value>;
  readonly tree: TreeApi<Value>;
  /** Indents the node. */
  readonly style: CSSProperties;
};

export type TreeRowProps<Value> = {
  readonly node: TreeNode<Value>;
  readonly tree: TreeApi<Value>;
  /** For the element of the row. */
  readonly attrs: HTMLAttributes<HTMLElement>;
  readonly innerRef: RefObject<HTMLDivElement | null>;
  readonly children: ReactNode;
};

export type TreeProps<Value> = {
  readonly tree: TreeApi<Value>;
  /** In pixels, as are the next three. */
  readonly height: number;
  readonly width: number;
  readonly rowHeight: number;
  /** For each level. */
  readonly indentStep: number;
  /** How many rows are drawn above and below those that can be seen. */
  readonly overscan: number;
  /** What stands in a row. */
  readonly Node: ComponentType<TreeNodeProps<Value>>;
  /** The row itself. */
  readonly Row: ComponentType<TreeRowProps<Value>>;
};

/** Draws those rows of a tree that can be seen. */
export const Tree = observer(
  <Value,>({ tree, height, width, rowHeight, overscan, ...rowProps }: TreeProps<Value>) => {
    const box = useRef<HTMLDivElement>(null);
    const rowsElement = useRef<HTMLDivElement>(null);
    const [firstSeen, setFirstSeen] = useState(0);
    const { visibleNodes } = tree;
    // One more than fits, since a box that stands between two rows shows a part of each: 200
    // pixels with rows of 20 give 11.
    const seen = Math.ceil(height / rowHeight) + 1;

    const noteScroll = () => {
      if (box.current && rowsElement.current) {
        const offset = getOffsetOfRows(box.current, rowsElement.current);
        // With rows of 20 pixels, an offset of 50 gives row 2. Scrolling within one row sets the
        // same number again, which changes nothing.
        setFirstSeen(Math.floor(offset / rowHeight));
      }
    };

    const steady = useSteadyRows({
      tree,
      box,
      rows: rowsElement,
      rowHeight,
      onMove: noteScroll,
    });
    useScrollToIndex(tree, box, rowHeight);

    // With 100 nodes, firstSeen 10, seen 11 and an overscan of 2, these are the rows 8 to 22. It
    // is a set because the focused row, added below, may already be among them.
    const rows = new Set(
      range(
        Math.max(0, firstSeen - overscan),
        Math.min(visibleNodes.length, firstSeen + seen + overscan),
      ),
    );

    // The focus must not be lost with the row that has it.
    const focused = tree.indexOf(tree.focusedId);

    // The index is -1 when no node is focused or the focused one does not show.
    if (focused >= 0) {
      rows.add(focused);
    }

    return (
      <div
        ref={box}
        className="Tree"
        role="tree"
        tabIndex={0}
        style={{ height, width, overflow: "auto" }}
        onScroll={noteScroll}
        {...steady}
        onFocus={(event) => comesFromOutside(event) && tree.onFocus()}
        onBlur={(event) => comesFromOutside(event) && tree.onBlur()}
      >
        <div
          ref={rowsElement}
          style={{ position: "relative", height: visibleNodes.length * rowHeight }}
        >
          {[...rows]
            .map((index) => visibleNodes[index])
            .filter((node) => node !== undefined)
            .map((node) => (
              <TreeRow key={node.id} tree={tree} node={node} rowHeight={rowHeight} {...rowProps} />
            ))}
        </div>
      </div>
    );
  },
) as <Value>(props: TreeProps<Value>) => ReactNode;

/**
 * The related target is where the focus came from, or on blur where it goes. React's focus events
 * bubble, so moves between rows reach the box as well and are told apart here. When there is no
 * such element, contains(null) is false and the move counts as one from outside.
 */
const comesFromOutside = ({ currentTarget, relatedTarget }: FocusEvent) =>
  !currentTarget.contains(relatedTarget);

const TreeRow = observer(
  <Value,>({
    tree,
    node,
    rowHeight,
    indentStep,
    Node,
    Row,
  }: Pick<TreeProps<Value>, "tree" | "rowHeight" | "indentStep" | "Node" | "Row"> & {
    readonly node: TreeNode<Value>;
  }) => {
    const row = useRef<HTMLDivElement>(null);
    const { id, level, rowIndex } = node;

    // When the focus moves from one row to another, these are worked out again for each drawn row,
    // but only two of them give another result. Reading the ids directly would redraw all rows.
    const state = useMemo(
      () => ({
        isFocused: computed(() => tree.isFocused(id)),
        isSelected: computed(() => tree.isSelected(id)),
        isOpen: computed(() => tree.isOpen(id)),
      }),
      [tree, id],
    );
    const isFocused = state.isFocused.get();

    useLayoutEffect(() => {
      // The focus may already be on something inside the row, such as a button, and must stay
      // there. Scrolling is left to scrollToIndex, so the browser is kept from doing its own.
      if (isFocused && !row.current?.contains(document.activeElement)) {
        row.current?.focus({ preventScroll: true });
      }
    }, [isFocused]);

    // Levels count from 0 but aria-level from 1. A leaf gets no aria-expanded at all, which tells
    // it from a closed node. The tabIndex of -1 lets a row be focused by code without making it a
    // stop for the Tab key.
    return (
      <Row
        node={node}
        tree={tree}
        innerRef={row}
        attrs={{
          role: "treeitem",
          "aria-level": level + 1,
          "aria-selected": state.isSelected.get(),
          "aria-expanded": tree.isInternal(node) ? state.isOpen.get() : undefined,
          tabIndex: -1,
          style: {
            position: "absolute",
            width: "100%",
            height: rowHeight,
            transform: `translateY(${rowIndex * rowHeight}px)`,
          },
        }}
      >
        <Node node={node} tree={tree} style={{ paddingLeft: indentStep * level }} />
      </Row>
    );
  },
) as <Value>(
  props: Pick<TreeProps<Value>, "tree" | "rowHeight" | "indentStep" | "Node" | "Row"> & {
    readonly node: TreeNode<Value>;
  },
) => ReactNode;

/** Lets the tree's state scroll the box. */
const useScrollToIndex = <Value,>(
  tree: TreeApi<Value>,
  box: RefObject<HTMLDivElement | null>,
  rowHeight: number,
) => {
  // How many rows the inner element had room for when it was last drawn.
  const drawnRows = useRef(0);
  // A node can be in the list before there is room for its row.
  const waiting = useRef<() => void>(undefined);

  // It has no dependencies, so it runs after every render of the tree, when the height already
  // fits the new list. A scroll that waited is done now and then dropped, so that it happens once.
  useLayoutEffect(() => {
    drawnRows.current = tree.visibleNodes.length;
    waiting.current?.();
    waiting.current = undefined;
  });

  useLayoutEffect(() => {
    tree.scrollToIndex = (index, align) => {
      const scroll = () => {
        if (box.current) {
          box.current.scrollTop = getScrollTop(box.current, index * rowHeight, rowHeight, align);
        }
      };

      // If the list has grown from 10 to 50 nodes but is not drawn yet, the browser would cap a
      // scroll to row 40 at the old height. Such a scroll waits for the next render, and a later
      // one that must wait takes its place.
      if (index < drawnRows.current) {
        scroll();
      } else {
        waiting.current = scroll;
      }
    };

    // From here on, TreeApi finds no function and its scrollTo leaves the box alone.
    return () => {
      tree.scrollToIndex = undefined;
    };
  }, [tree, box, rowHeight]);
};

const getScrollTop = (
  { scrollTop, clientHeight }: HTMLElement,
  rowTop: number,
  rowHeight: number,
  align: Alignment,
) => {
  // The scroll position that puts the row at the bottom edge, while rowTop puts it at the top
  // edge. A row at 400 that is 20 high, in a box of 200, gives 220.
  const first = rowTop + rowHeight - clientHeight;

  switch (align) {
    case "start":
      return rowTop;
    case "end":
      return first;
    case "center":
      return (rowTop + first) / 2;
    default:
      // Between the two positions the row is seen in full and nothing moves. In the example, 300
      // stays, 100 becomes 220 and 500 becomes 400.
      return Math.min(Math.max(scrollTop, first), rowTop);
  }
};

/**
 * The border is transparent until the box itself has the focus, so its colour can change without
 * moving the content.
 */
export const treeStylesheet = asStylesheet({
  id: "ui/components/tree/tree.css",
  css: `
.Tree {
  min-width: 0;
  min-height: 0;
  border: 0.5px solid transparent;
  outline: none;

  &:focus { border-color: var(--blue); }
}
`,
});
