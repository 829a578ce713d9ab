import { type RefObject, useEffect, useState } from "react";
import type { AnyColumn } from "./columns.ts";

/** Fewer are drawn faster than anybody finds out which of them are in view. */
const mostDrawnColumns = 40;

/** In pixels: what is about to be scrolled into view. */
const margin = 400;

/** The ids of the columns that are in view, or about to be. Nothing while all are drawn. */
export const useColumnsInView = (
  table: RefObject<HTMLElement | null>,
  head: RefObject<HTMLElement | null>,
  columns: readonly AnyColumn[],
): ReadonlySet<string> | undefined => {
  const [inView, setInView] = useState<ReadonlySet<string>>(new Set());
  const areMany = columns.length > mostDrawnColumns;

  useEffect(() => {
    if (!areMany) {
      return undefined;
    }

    const ids = new Set<string>();
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting } of entries) {
          const { columnId = "" } = (target as HTMLElement).dataset;
          ids[isIntersecting ? "add" : "delete"](columnId);
        }

        setInView(new Set(ids));
      },
      { root: table.current, rootMargin: `0px ${margin}px` },
    );

    for (const cell of head.current?.children ?? []) {
      observer.observe(cell);
    }

    return () => observer.disconnect();
  }, [areMany, columns, table, head]);

  return areMany ? inView : undefined;
};
