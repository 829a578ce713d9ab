/*
 * Draws the open menu of react-select with a virtualizer. Nested groups are flattened into one
 * list of rows, and those near the view are placed by an offset inside a box of the full height.
 * One effect scrolls to the focused row, another measures the drawn rows to set the width of that
 * box.
 */
import { useVirtualizer } from "@tanstack/react-virtual";
import {
  Children,
  type CSSProperties,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from "react";
import type { GroupProps, MenuListProps, OptionProps } from "react-select";
import { useSelectContext } from "./select-context.ts";

const padding = 4;
const distanceFromWindow = 24;

/** A heading or an option. */
type Row = ReactElement<Partial<OptionProps>>;

/**
 * A group becomes its heading followed by its own rows, so a position in the result is the index
 * that the virtualizer counts with. Children that are not elements are dropped.
 */
const getRows = (children: ReactNode): readonly Row[] =>
  Children.toArray(children).flatMap((child) => {
    if (!isValidElement<OptionProps | GroupProps>(child)) {
      return [];
    }

    if (!("Heading" in child.props)) {
      return [child as Row];
    }

    const { Heading, headingProps, label, children: options, ...common } = child.props;

    return [
      <Heading key={headingProps.id} {...common} {...headingProps}>
        {label}
      </Heading>,
      ...getRows(options),
    ];
  });

/** The options of an open menu. Only those in view are drawn, so that thousands open at once. */
export const MenuList = ({ children, maxHeight, innerRef, innerProps }: MenuListProps) => {
  const { rowHeight } = useSelectContext();
  const list = useRef<HTMLDivElement>(null);
  const [{ width, room }, setWidths] = useState<{ width?: number; room?: number }>({});
  const rows = getRows(children);
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => list.current,
    // A first guess: `measureElement` on the drawn rows replaces it with their real height.
    estimateSize: () => rowHeight,
    overscan: 5,
    paddingStart: padding,
    paddingEnd: padding,
    scrollPaddingStart: padding,
    scrollPaddingEnd: padding,
  });
  const items = virtualizer.getVirtualItems();
  // Is -1 when no row has the focus, and the list is then not scrolled.
  const focusedRow = rows.findIndex(({ props }) => props.isFocused);

  useEffect(() => {
    const isUnderPointer = list.current?.querySelector(`[data-index="${focusedRow}"]:hover`);

    // It would move away under the pointer that has just reached it.
    if (focusedRow >= 0 && !isUnderPointer) {
      virtualizer.scrollToIndex(focusedRow);
    }
  }, [focusedRow, virtualizer]);

  const firstItem = items[0]?.index;
  const isScrolling = virtualizer.getTotalSize() > maxHeight;

  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      const element = list.current;

      if (element) {
        const widths = [...element.querySelectorAll("[data-index]")].map((row) => row.clientWidth);
        const { left } = element.getBoundingClientRect();
        // The width never shrinks while the list is mounted: with 240 known and rows of 180 and
        // 300 drawn, it becomes 300 and stays so when the wide row is scrolled away. The room runs
        // from the list's left edge to 24 pixels before the window's right edge: 1000 - 700 - 24 =
        // 276.
        setWidths((known) => ({
          width: Math.max(known.width ?? 0, ...widths),
          room: window.innerWidth - left - distanceFromWindow,
        }));
      }
    });

    return () => cancelAnimationFrame(frame);
  }, [firstItem, rows.length]);

  return (
    <div
      {...innerProps}
      ref={(element) => {
        list.current = element;
        innerRef instanceof Function && innerRef(element);
      }}
      className="Select__menu-list"
      style={
        {
          "--row-height": `${rowHeight}px`,
          maxHeight,
          scrollbarGutter: isScrolling ? "stable" : undefined,
        } as CSSProperties
      }
    >
      <div style={{ height: virtualizer.getTotalSize(), minWidth: width, maxWidth: room }}>
        {items.map(({ index, key, start }) => (
          <div
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            style={{ maxWidth: room, transform: `translateY(${start}px)` }}
          >
            {rows[index]}
          </div>
        ))}
      </div>
    </div>
  );
};
