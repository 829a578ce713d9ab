import type { Virtualizer } from "@tanstack/react-virtual";
import { type RefObject, useLayoutEffect, useRef } from "react";
import {
  getOffsetOfRows,
  placeRows,
  putRowsBack,
} from "#ui/components/virtual-lists/place-rows.ts";
import type { Aim } from "./use-aim.ts";

export const defaultRowHeight = 36;

type Options<Row> = {
  /** The element around the rows, in the box that scrolls. */
  readonly holder: RefObject<HTMLElement | null>;
  readonly virtualizer: Virtualizer<HTMLElement, Element>;
  readonly rows: readonly Row[];
  readonly getRowId: (row: Row) => string;
  readonly aim: Aim;
};

/**
 * Keeps the row in its place that the user is at, however many come and go above it: one after the other, or hundreds
 * at once while a list loads. One that has only the focus may move as long as it stays in view.
 */
export const useRowInUse = <Row>({ holder, virtualizer, rows, getRowId, aim }: Options<Row>) => {
  const latest = useRef({ rows, aim });
  /** While a row is held: where the list is scrolled to for it, if the user has seen it from its beginning. */
  const held = useRef<{ readonly offsetFromTop: number | undefined }>(undefined);

  const getMove = (element: HTMLElement, box: HTMLElement) => {
    const { shift, isHeld } = getRowInUse(element, box, latest.current.rows, rows, getRowId, aim);

    if (shift !== 0) {
      const offset = getOffsetOfRows(box, element) + shift * defaultRowHeight;
      // He may have gone back there meanwhile.
      const isFromTop = [0, held.current?.offsetFromTop].includes(box.scrollTop);

      return { offset, isHeld, isFromTop };
    }

    if (isHeld || !held.current) {
      return undefined;
    }

    const isFromTop =
      box.scrollTop === held.current.offsetFromTop && !element.contains(document.activeElement);

    return { offset: isFromTop ? 0 : box.scrollTop, isHeld, isFromTop };
  };

  const isChanged = latest.current.rows !== rows || latest.current.aim !== aim;
  const element = holder.current;
  const box = element?.parentElement;
  const move = isChanged && element && box ? getMove(element, box) : undefined;

  if (move) {
    // The rows are drawn that then come into view.
    virtualizer.scrollOffset = Math.max(0, move.offset);
  }

  useLayoutEffect(() => {
    latest.current = { rows, aim };

    if (!move || !element || !box) {
      return;
    }

    if (move.isHeld) {
      placeRows(box, element, move.offset);
      held.current = { offsetFromTop: move.isFromTop ? box.scrollTop : undefined };
      aim.redrawAfterwards();
    } else {
      putRowsBack(element);
      box.scrollTop = move.offset;
      held.current = undefined;
    }

    // It may have no place to scroll to.
    virtualizer.scrollOffset = box.scrollTop;
  }, [rows, aim]);
};

/** By how many places the row has moved that the user is at, and whether it has to stay exactly where it is. */
const getRowInUse = <Row>(
  holder: HTMLElement,
  box: HTMLElement,
  before: readonly Row[],
  rows: readonly Row[],
  getRowId: (row: Row) => string,
  aim: Aim,
) => {
  const held =
    holder.querySelector("[data-shows-menu]") ??
    (aim.isTaken() ? holder.querySelector("[data-row]:hover") : null);
  const focused = holder.contains(document.activeElement) ? document.activeElement : null;
  const row = (held ?? focused)?.closest<HTMLElement>("[data-row]");
  const isHeld = held !== null;
  const [from = -1, to = -1] = [before, rows].map((list) =>
    row ? list.findIndex((one) => getRowId(one) === row.dataset.row) : -1,
  );

  if (!row || from === -1 || to === -1 || from === to) {
    return { shift: 0, isHeld };
  }

  const shift = to - from;

  return { shift: isHeld || leavesView(row, box, shift * defaultRowHeight) ? shift : 0, isHeld };
};

/** Whether a row that is in view would no longer be there, or only in part, so many pixels further down. */
const leavesView = (row: HTMLElement, box: HTMLElement, distance: number) => {
  const { top, bottom } = row.getBoundingClientRect();
  const start = box.getBoundingClientRect().top;
  const end = start + box.clientHeight;
  const isInView = bottom > start && top < end;

  return isInView && (top + distance < start + defaultRowHeight || bottom + distance > end);
};
