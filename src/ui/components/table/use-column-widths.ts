/*
 * Turns the table's state into a width style, and clears the mark that the user has resized
 * columns once their number changes or the place crosses the width of the tracks.
 */
import { type RefObject, useCallback, useEffect, useRef } from "react";
import { useResizeObserver } from "#core/utilities/page/use-resize-observer.ts";
import { type AnyColumn, getTracks } from "./columns.ts";
import { getWidthStyle } from "./resize-columns.ts";
import type { OnTableStateChange, TableState } from "./table-state.ts";

/** The widths of a table's columns as its style. They fill its place until the user has resized one. */
export const useColumnWidths = (
  table: RefObject<HTMLElement | null>,
  columns: readonly AnyColumn[],
  fillingColumnId: string | undefined,
  state: TableState,
  onStateChange: OnTableStateChange,
) => {
  const tracks = getTracks(columns, state, fillingColumnId);
  const isArranged = state.extraInfo.userResizedColumnsManually;

  const fitToPlace = useCallback(() => {
    if (isArranged) {
      onStateChange((current) => ({
        ...current,
        extraInfo: { ...current.extraInfo, userResizedColumnsManually: false },
      }));
    }
  }, [isArranged, onStateChange]);

  // Starts at the first count, so mounting leaves a kept arrangement alone.
  const columnCount = useRef(columns.length);
  useEffect(() => {
    if (columnCount.current !== columns.length) {
      columnCount.current = columns.length;
      fitToPlace();
    }
  }, [columns.length, fitToPlace]);

  const place = useRef<number>(undefined);
  useResizeObserver(table, (size) => {
    const { current: before = size.width } = place;
    place.current = size.width;

    // Compares two booleans: with tracks of 800, going from 1000 to 700 gives false and true and
    // fits the columns, while 700 to 600 gives true twice. The first size is compared with itself,
    // so it changes nothing.
    if (fillingColumnId && tracks.width > before !== tracks.width > size.width) {
      fitToPlace();
    }
  });

  return getWidthStyle(tracks);
};
