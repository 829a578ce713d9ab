import { type ReactNode, useEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { useVirtualizerInjectionToken } from "#ui/components/virtual-lists/contracts.ts";

type VirtualListProps<Item> = {
  readonly items: readonly Item[];
  /** In pixels. */
  readonly rowHeight: number;
  /** In pixels. Otherwise the list takes the height that there is. */
  readonly height?: number | undefined;
  readonly getRow: ((item: Item) => ReactNode) | undefined;
  readonly getRowId: ((item: Item) => string) | undefined;
  /** This item is kept in view. */
  readonly selectedItemId?: string | undefined;
};

/** Draws the rows that are in view. */
export const VirtualList = <Item,>({
  items,
  rowHeight,
  height,
  selectedItemId,
  ...options
}: VirtualListProps<Item>) => {
  const getRow = expectDefined(options.getRow, "A virtual table needs getTableRow.");
  const getRowId = expectDefined(options.getRowId, "A virtual table needs getRowId.");
  const list = useRef<HTMLDivElement>(null);
  const virtualizer = useInject(useVirtualizerInjectionToken)({
    count: items.length,
    getScrollElement: () => list.current,
    estimateSize: () => rowHeight,
    overscan: 10,
  });

  // The virtualizer asks for heights only once.
  useEffect(() => virtualizer.measure(), [virtualizer, rowHeight]);

  const selectedIndex = selectedItemId
    ? items.findIndex((item) => getRowId(item) === selectedItemId)
    : -1;
  useEffect(() => {
    if (selectedIndex >= 0) {
      virtualizer.scrollToIndex(selectedIndex);
    }
  }, [virtualizer, selectedIndex]);

  return (
    <div ref={list} className="VirtualList" style={{ height: height ?? "100%" }}>
      <div style={{ position: "relative", height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, start }) => {
          const item = items[index] as Item;

          return (
            <div
              key={getRowId(item)}
              className="VirtualListRow"
              style={{ height: rowHeight, transform: `translateY(${start}px)` }}
            >
              {getRow(item)}
            </div>
          );
        })}
      </div>
    </div>
  );
};
