import { type RefObject, useLayoutEffect } from "react";

/** Keeps the selected tab of a row in view, however narrow the row becomes. */
export const useSelectedTabInView = (
  row: RefObject<HTMLElement | null>,
  selectedTabId: string | undefined,
) =>
  useLayoutEffect(() => {
    const selected = row.current?.querySelector('[aria-selected="true"]');
    const observer = new ResizeObserver(() =>
      selected?.scrollIntoView({ block: "nearest", inline: "nearest" }),
    );

    if (row.current) {
      observer.observe(row.current);
    }

    return () => observer.disconnect();
  }, [row, selectedTabId]);
