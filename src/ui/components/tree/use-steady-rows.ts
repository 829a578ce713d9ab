import { type PointerEvent, type RefObject, useLayoutEffect, useRef } from "react";
import {
  getOffsetOfRows,
  placeRows,
  putRowsBack,
} from "#ui/components/virtual-lists/place-rows.ts";
import type { TreeApi, TreeNode } from "./tree-api.ts";

/** What the user holds on to: a place in the window, or the row that has the focus. */
type Hand = { readonly clientY: number } | "focus" | undefined;

/**
 * Keeps the row that the user is at where it is while others come and go above it. Gives the handlers that
 * the box needs for it.
 */
export const useSteadyRows = <Value>({
  tree,
  box,
  rows,
  rowHeight,
  onMove,
}: {
  readonly tree: TreeApi<Value>;
  readonly box: RefObject<HTMLElement | null>;
  readonly rows: RefObject<HTMLElement | null>;
  readonly rowHeight: number;
  readonly onMove: () => void;
}) => {
  const hand = useRef<Hand>(undefined);
  const latestNodes = useRef<readonly TreeNode<Value>[]>([]);
  const latestFocus = useRef<string>(undefined);

  useLayoutEffect(() => {
    const { visibleNodes, focusedId } = tree;
    const nodesBefore = latestNodes.current;
    const focusBefore = latestFocus.current;
    latestNodes.current = visibleNodes;
    latestFocus.current = focusedId;

    // To ask for the place of rows costs a layout of the page, which is wasted on a list that just came.
    if (!box.current || !rows.current || nodesBefore === visibleNodes || nodesBefore.length === 0) {
      return;
    }

    const offset = getOffsetOfRows(box.current, rows.current);
    const from = getHeldRow(hand.current, box.current, offset, rowHeight, nodesBefore, focusBefore);
    const held = nodesBefore.slice(from).find(({ id }) => tree.getById(id));
    const moved = held ? tree.indexOf(held.id) - held.rowIndex : 0;

    if (moved !== 0) {
      // After a folder was drilled into, its rows begin at the top.
      placeRows(box.current, rows.current, Math.max(0, offset + moved * rowHeight));
      onMove();
    }

    // The keys go on from where the row has been.
    if (
      focusBefore !== undefined &&
      !tree.getById(focusBefore) &&
      !isElsewhere(document.activeElement, box.current)
    ) {
      const index = nodesBefore.findIndex(({ id }) => id === focusBefore);
      tree.focus(visibleNodes[Math.min(index, visibleNodes.length - 1)]?.id);
    }
  });

  const letGo = (next: Hand) => {
    hand.current = next;

    if (rows.current) {
      putRowsBack(rows.current);
    }
  };

  return {
    onPointerMove: ({ clientY }: PointerEvent) => {
      hand.current = { clientY };
    },
    onPointerLeave: () => letGo(undefined),
    onKeyDown: () => letGo("focus"),
  };
};

/** Whether the focus has left the box. It does so unnoticed when a row's menu closes for a dialog. */
const isElsewhere = (focused: Element | null, box: HTMLElement) =>
  focused !== document.body && !box.contains(focused);

/** No row in a list that is seen from its beginning, where new ones may well come in at the top. */
const getHeldRow = (
  hand: Hand,
  box: HTMLElement,
  boxOffset: number,
  rowHeight: number,
  nodes: readonly TreeNode[],
  focusedId: string | undefined,
): number => {
  if (hand === "focus") {
    const index = nodes.findIndex(({ id }) => id === focusedId);

    return index < 0 ? nodes.length : index;
  }

  const offset = hand && hand.clientY - box.getBoundingClientRect().top;

  return offset === undefined && boxOffset === 0
    ? nodes.length
    : Math.floor((boxOffset + (offset ?? 0)) / rowHeight);
};
