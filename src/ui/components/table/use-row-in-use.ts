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

type RowInUse = {
  /** By how many places it has moved. */
  readonly shift: number;
  /** Whether it has to stay exactly where it is. */
  readonly isHeld: boolean;
  /** The row that comes in its place when it is gone. */
  readonly successor?: string | undefined;
};

/**
 * Keeps the row in its place that the user is at, however many come and go above it: one after the other, or hundreds
 * at once while a list loads. One that has only the focus may move as long as it stays in view.
 */
export const useRowInUse = <Row>({ holder, virtualizer, rows, getRowId, aim }: Options<Row>) => {
  const latest = useRef({ rows, aim });
  /** While a row is held: where the list is scrolled to for it, if the user has seen it from its beginning. */
  const held = useRef<{ readonly offsetFromTop: number | undefined }>(undefined);

  const getMove = (element: HTMLElement, box: HTMLElement, { shift, isHeld }: RowInUse) => {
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
  const inUse =
    isChanged && element && box
      ? getRowInUse(element, box, latest.current.rows, rows, getRowId, aim)
      : undefined;
  const move = inUse && element && box ? getMove(element, box, inUse) : undefined;

  if (move) {
    // The rows are drawn that then come into view.
    virtualizer.scrollOffset = Math.max(0, move.offset);
  }

  useLayoutEffect(() => {
    latest.current = { rows, aim };

    if (inUse?.isHeld && inUse.successor !== undefined) {
      aim.miss(inUse.successor);
    }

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

const getRowInUse = <Row>(
  holder: HTMLElement,
  box: HTMLElement,
  before: readonly Row[],
  rows: readonly Row[],
  getRowId: (row: Row) => string,
  aim: Aim,
): RowInUse => {
  const held =
    holder.querySelector("[data-shows-menu]") ??
    (aim.isTaken() ? holder.querySelector("[data-row]:hover") : null);
  const focused = holder.contains(document.activeElement) ? document.activeElement : null;
  const row = (held ?? focused)?.closest<HTMLElement>("[data-row]");
  const isHeld = held !== null;
  const findRow = (list: readonly Row[], id: string | undefined) =>
    id === undefined ? -1 : list.findIndex((one) => getRowId(one) === id);
  const from = findRow(before, row?.dataset.row);

  if (!row || from === -1) {
    return { shift: 0, isHeld };
  }

  const place = findRow(rows, row.dataset.row);
  const successor = place === -1 ? findSuccessor(before.slice(from), rows, getRowId) : undefined;
  const to = place === -1 ? findRow(rows, successor) : place;
  const shift = to === -1 ? 0 : to - from;
  const isFollowed = shift !== 0 && (isHeld || leavesView(row, box, shift * defaultRowHeight));

  return { shift: isFollowed ? shift : 0, isHeld, successor };
};

/** The first of the rows that followed one, and that are still there. */
const findSuccessor = <Row>(
  following: readonly Row[],
  rows: readonly Row[],
  getRowId: (row: Row) => string,
) => {
  const ids = new Set(rows.map(getRowId));

  return following.map(getRowId).find((id) => ids.has(id));
};

/** Whether a row that is in view would no longer be there, or only in part, so many pixels further down. */
const leavesView = (row: HTMLElement, box: HTMLElement, distance: number) => {
  const { top, bottom } = row.getBoundingClientRect();
  const start = box.getBoundingClientRect().top;
  const end = start + box.clientHeight;
  const isInView = bottom > start && top < end;

  return isInView && (top + distance < start + defaultRowHeight || bottom + distance > end);
};
