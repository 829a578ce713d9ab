import {
  type ReactNode,
  type Ref,
  type UIEventHandler,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { useVirtualizerInjectionToken } from "#ui/components/virtual-lists/contracts.ts";

/** "smart" leaves a row that is in view where it is, and brings one that is far away into the middle. */
export type ScrollAlignment = "auto" | "center" | "end" | "smart" | "start";

export type VirtualListRef = {
  readonly scrollToItem: (index: number, alignment?: ScrollAlignment) => void;
};

export type VirtualListProps<Item> = {
  readonly items: readonly Item[];
  /** By index, in pixels. */
  readonly rowHeights: readonly number[];
  readonly getRow: (item: Item) => ReactNode;
  readonly getRowId: (item: Item) => string;
  /** This item is brought into view. */
  readonly selectedItemId?: string | undefined;
  readonly width?: number | string | undefined;
  /** In pixels. Otherwise the list takes the height that there is. */
  readonly fixedHeight?: number | undefined;
  /** How many rows beyond those in view are drawn at first. */
  readonly initialOffset?: number | undefined;
  /** How many are drawn from then on. */
  readonly readyOffset?: number | undefined;
  readonly onScroll?: UIEventHandler<HTMLElement> | undefined;
  /** The element that scrolls. */
  readonly outerRef?: Ref<HTMLDivElement> | undefined;
  readonly className?: string | undefined;
  readonly ref?: Ref<VirtualListRef> | undefined;
};

/** Draws the rows that are in view. */
export const VirtualList = <Item,>({
  items,
  rowHeights,
  getRow,
  getRowId,
  selectedItemId,
  width = "100%",
  fixedHeight,
  initialOffset = 1,
  readyOffset = 10,
  onScroll = noop,
  outerRef,
  className,
  ref,
}: VirtualListProps<Item>) => {
  const list = useRef<HTMLDivElement>(null);
  const [isReady, setIsReady] = useState(false);
  const virtualizer = useInject(useVirtualizerInjectionToken)({
    count: items.length,
    getScrollElement: () => list.current,
    estimateSize: (index) => rowHeights[index] ?? 0,
    overscan: isReady ? readyOffset : initialOffset,
  });

  useEffect(() => setIsReady(true), []);

  // The virtualizer asks for heights only once.
  useEffect(() => virtualizer.measure(), [virtualizer, rowHeights]);

  const scrollToItem = (index: number, alignment: ScrollAlignment = "auto") => {
    const { scrollOffset, scrollRect } = virtualizer;
    const [offset = 0] = virtualizer.getOffsetForIndex(index, "auto") ?? [];
    const isFar = Math.abs(offset - (scrollOffset ?? 0)) > (scrollRect?.height ?? 0);

    virtualizer.scrollToIndex(index, {
      align: alignment === "smart" ? (isFar ? "center" : "auto") : alignment,
    });
  };

  useImperativeHandle(ref, () => ({ scrollToItem }));
  useImperativeHandle(outerRef, () => list.current as HTMLDivElement);

  const selectedIndex = selectedItemId
    ? items.findIndex((item) => getRowId(item) === selectedItemId)
    : -1;
  useEffect(() => {
    if (selectedIndex >= 0) {
      scrollToItem(selectedIndex, "smart");
    }
  }, [selectedIndex]);

  return (
    <div className={cssNames("VirtualList", className)} style={{ height: fixedHeight ?? "100%" }}>
      <div ref={list} className="list" style={{ width }} onScroll={onScroll}>
        <div style={{ position: "relative", height: virtualizer.getTotalSize() }}>
          {virtualizer.getVirtualItems().map(({ index, start, size }) => {
            const item = items[index] as Item;

            return (
              <div
                key={getRowId(item)}
                className="VirtualListRow"
                style={{ height: size, transform: `translateY(${start}px)` }}
              >
                {getRow(item)}
              </div>
            );
          })}
        </div>
      </div>
    </div>
  );
};
