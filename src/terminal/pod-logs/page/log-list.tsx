/*
 * Draws a long log by placing just the rows near the view absolutely inside a box as high as all
 * lines together. Scrolling and resizing lead to `readView`, which notes the position in refs and
 * puts the view into state; the render then works out from the layout which lines, and which
 * pieces of very long lines, to draw. When the layout or the lines change, a layout effect sets
 * the scroll position again from those refs. The ends of the selection are drawn as well, wherever
 * they are, so that the browser can keep it.
 */
import { isEqual, range } from "es-toolkit";
import {
  type CSSProperties,
  memo,
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { isKeyOfCode } from "#core/utilities/page/keyboard.ts";
import { useResizeObserver } from "#core/utilities/page/use-resize-observer.ts";
import type { LogLine } from "../contracts.ts";
import { cutText, longestWholeLine, type TextPieces } from "../cut-text.ts";
import { createItemValues } from "../item-values.ts";
import {
  createLogLineIdentifier,
  findLogLineIndexByIdentifier,
  getLogLineKey,
  type LogLineIdentifier,
} from "../line-identifiers.ts";
import {
  createEvenLayout,
  createLayout,
  getLogHeight,
  type LineLayout,
  lineHeight,
} from "../line-layout.ts";
import { tabSize } from "../text-widths.ts";
import type { LinePart } from "./log-row.tsx";
import { useLogSelection } from "./log-selection.ts";

export type LogListHandle = {
  readonly scrollToIndex: (target: {
    readonly index: number | "LAST";
    readonly align: "start" | "center" | "end";
    /** The place in the line's text that the user is to see. */
    readonly position?: number;
  }) => void;
  readonly selectAllLogContent: () => void;
};

/** How many lines are drawn above and below those that the user sees. */
const overscan = 30;

/** Room at the left and right of the lines, in pixels. */
const padding = 12;

/** How long the pieces of a long line are that is not wrapped, in columns. */
const pieceColumns = 1_000;

type ItemContent = (
  line: LogLine,
  index: number,
  parts: readonly LinePart[] | undefined,
) => ReactNode;

/**
 * The line at the top of the view and how many pixels of it are scrolled past. It is an identifier
 * and not an index, because indexes shift when older lines come or go.
 */
type Anchor = { readonly line: LogLineIdentifier; readonly offset: number };

/**
 * With `top` and `height` as plain numbers, memo can skip rows that a scroll does not change.
 * `parts` is a new array at each render, so long lines are drawn again each time.
 */
const Row = memo(
  ({
    line,
    index,
    top,
    height,
    parts,
    itemContent,
  }: {
    readonly line: LogLine;
    readonly index: number;
    readonly top: number;
    readonly height: number;
    readonly parts: readonly LinePart[] | undefined;
    readonly itemContent: ItemContent;
  }) => (
    <div
      data-log-line-index={index}
      style={{ "--log-line-top": `${top}px`, "--log-line-height": `${height}px` } as CSSProperties}
    >
      {itemContent(line, index, parts)}
    </div>
  ),
);

const useCharacterWidth = () => {
  const [characterWidth, setCharacterWidth] = useState(0);

  // Has to stay the same function, or React would detach and attach it at every render. The
  // observer reports once after it starts and again when another font changes the size. Dividing
  // the width of 100 characters keeps fractions: 722 pixels give 7.22 for one.
  const measure = useCallback((element: HTMLElement | null) => {
    if (!element) {
      return undefined;
    }

    const observer = new ResizeObserver(() =>
      setCharacterWidth(element.getBoundingClientRect().width / (element.textContent?.length ?? 1)),
    );
    observer.observe(element);

    return () => observer.disconnect();
  }, []);

  return { characterWidth, measure };
};

/** Lines of which only those are in the page that the user sees. It stays at the end when it is there. */
export const LogList = ({
  ref,
  logLines,
  initialScrollIndex,
  onRangeChanged,
  onNearTop,
  itemContent,
  getWidth,
  toText,
  wrapLines,
}: {
  readonly ref: Ref<LogListHandle>;
  readonly logLines: readonly LogLine[];
  readonly initialScrollIndex: number;
  readonly onRangeChanged: (range: { readonly start: number; readonly end: number }) => void;
  /** Called while the user scrolls where older lines would be. */
  readonly onNearTop?: () => void;
  /** Another function draws all lines anew. */
  readonly itemContent: ItemContent;
  /** Of a line, in characters. */
  readonly getWidth: (line: LogLine) => number;
  /** What the clipboard gets of a line. */
  readonly toText: (line: LogLine) => string;
  readonly wrapLines: boolean;
}) => {
  const isMac = useInject(isMacInjectable);
  const container = useRef<HTMLDivElement>(null);
  const { characterWidth, measure } = useCharacterWidth();
  const [view, setView] = useState({ top: 0, left: 0, width: 0, height: 0 });
  const isAtEnd = useRef(true);
  // The last scroll position that this component knows of. If the element has another one, it was
  // scrolled and the event is still to come.
  const scrolledTo = useRef(0);
  const anchor = useRef<Anchor>(undefined);
  const hasBegun = useRef(false);

  const getWidths = useMemo(() => createItemValues(getWidth), [getWidth]);
  const widths = getWidths(logLines);
  // Until both sizes are known the layout has no lines, so nothing is drawn and the first
  // scrolling waits.
  const isMeasured = characterWidth > 0 && view.width > 0;
  const charactersPerLine = isMeasured
    ? Math.floor((view.width - 2 * padding) / characterWidth)
    : 0;

  // Before measuring, or in a very narrow view, no character fits, but a piece needs at least one
  // column. As an example of the usual case, a view of 400 with 7.22 per character gives (400 -
  // 24) / 7.22, rounded down to 52.
  const columns = wrapLines ? Math.max(1, charactersPerLine) : pieceColumns;
  // The cuts depend on the text and the columns, so a change of either starts with an empty map.
  // Being weak, it lets go of the pieces of lines that are gone.
  const getPieces = useMemo(() => {
    const known = new WeakMap<LogLine, TextPieces>();

    return (line: LogLine) => getOrInsertWith(known, line, () => cutText(toText(line), columns));
  }, [toText, columns]);

  // Wrapped lines differ in height, others do not. A line too long to be drawn whole gets its
  // height from the count of its pieces, since `getParts` gives each piece one row; any other
  // count would leave a gap or make lines overlap.
  const layout = useMemo((): LineLayout => {
    if (!isMeasured) {
      return createEvenLayout(0);
    }

    return wrapLines
      ? createLayout(
          widths.map((width, index) =>
            width > longestWholeLine
              ? getPieces(logLines[index] as LogLine).count * lineHeight
              : getLogHeight(width, charactersPerLine),
          ),
        )
      : createEvenLayout(logLines.length);
  }, [isMeasured, wrapLines, widths, charactersPerLine, logLines, getPieces]);
  // The rows are placed absolutely and few of them are in the page, so they cannot widen the box.
  // The widest of all lines does it instead: 300 characters at 7.22 give 2,166, and 2,190 with the
  // padding. Reducing also works for more lines than a call can take as arguments.
  const contentWidth = useMemo(
    () =>
      wrapLines
        ? undefined
        : widths.reduce((widest, width) => Math.max(widest, width), 0) * characterWidth +
          2 * padding,
    [wrapLines, widths, characterWidth],
  );

  const start = layout.findIndex(view.top);
  const end = layout.findIndex(view.top + view.height);
  const selection = useLogSelection({ container, logLines, toText });

  /** Where a character stands in its row, in pixels. */
  const getPlace = (line: LogLine, position: number) => {
    const pieces = getPieces(line);
    const piece = pieces.findPiece(position);

    return wrapLines
      ? { left: 0, top: piece * lineHeight }
      : {
          left: (piece * pieceColumns + position - pieces.getStart(piece)) * characterWidth,
          top: 0,
        };
  };

  /** The pieces of a long line that the user sees, and those in which the selection begins and ends. */
  const getParts = (line: LogLine, index: number): readonly LinePart[] => {
    // Pieces lie below each other when lines wrap and side by side when they do not, so `size`,
    // `from` and `extent` are taken in that direction. If the view begins 100 rows into a wrapped
    // line and is 10 rows high, `first` is 70 and `last` 140. A line that is drawn just for the
    // selection is out of sight and gets its kept pieces alone.
    const pieces = getPieces(line);
    const size = wrapLines ? lineHeight : pieceColumns * characterWidth;
    const from = wrapLines ? view.top - layout.getTop(index) : view.left;
    const extent = wrapLines ? view.height : view.width;
    const isInSight = index >= start - overscan && index <= end + overscan;
    const first = Math.max(0, Math.floor(from / size) - (wrapLines ? overscan : 0));
    const last = Math.floor((from + extent) / size) + (wrapLines ? overscan : 0);
    const seen = isInSight ? range(first, Math.max(first, Math.min(last + 1, pieces.count))) : [];
    // Selecting all asks for a piece at infinity, which the limit turns into the last one.
    const kept = selection.ends
      .filter((each) => each.index === index)
      .map(({ partStart }) => Math.min(pieces.findPiece(partStart), pieces.count - 1));

    // A kept piece can also be in sight, hence the set. The order matters: the selection takes the
    // first and last piece in the page for the ends of the text.
    return [...new Set([...seen, ...kept])]
      .toSorted((one, other) => one - other)
      .map((piece) => ({
        start: pieces.getStart(piece),
        end: pieces.getStart(piece + 1),
        left: padding + (wrapLines ? 0 : piece * size),
        top: wrapLines ? piece * size : 0,
      }));
  };

  const getScroller = () => container.current as HTMLDivElement;

  const readView = () => {
    const { scrollTop, scrollLeft, clientWidth, clientHeight, scrollHeight } = getScroller();

    // What is hidden keeps its place.
    if (clientWidth === 0) {
      return;
    }

    scrolledTo.current = scrollTop;
    // The browser may give a fractional `scrollTop` but rounds the heights, so a pixel of
    // difference still counts as the end.
    isAtEnd.current = scrollTop + clientHeight >= scrollHeight - 1;
    const index = layout.findIndex(scrollTop);
    const line = logLines[index];
    anchor.current = line && {
      line: createLogLineIdentifier(line),
      offset: scrollTop - layout.getTop(index),
    };
    // The same object makes React skip the render when nothing has changed.
    setView((current) => {
      const next = { top: scrollTop, left: scrollLeft, width: clientWidth, height: clientHeight };

      return isEqual(current, next) ? current : next;
    });
  };

  const scrollToIndex: LogListHandle["scrollToIndex"] = ({ index, align, position }) => {
    const scroller = getScroller();

    if (index === "LAST" && align === "end") {
      scroller.scrollTop = scroller.scrollHeight;
      return;
    }

    // An empty log would give -1 for the last line.
    const wanted = Math.max(0, index === "LAST" ? logLines.length - 1 : index);
    const top = layout.getTop(wanted);
    const place =
      position === undefined ? undefined : getPlace(logLines[wanted] as LogLine, position);
    // With a position, the one row that holds it is aligned and not the whole line, which may be
    // higher than the view. A height of 20 in a view of 200 leaves 180 free, so "center" puts it
    // 90 pixels below the top.
    const height = place ? lineHeight : layout.getTop(wanted + 1) - top;
    const free = scroller.clientHeight - height;
    scroller.scrollTop = top + (place?.top ?? 0) - { start: 0, center: free / 2, end: free }[align];

    if (place) {
      // The view moves sideways only if the place is outside its first nine tenths, so that a
      // match does not begin right at the edge. Wrapped lines give 0 here.
      const isInSight =
        place.left >= scroller.scrollLeft &&
        place.left < scroller.scrollLeft + 0.9 * scroller.clientWidth;
      scroller.scrollLeft = isInSight ? scroller.scrollLeft : place.left - scroller.clientWidth / 2;
    }
  };

  // Without dependencies the handle is renewed at each render, so its functions work with the
  // current layout and lines.
  useImperativeHandle(ref, () => ({ scrollToIndex, selectAllLogContent: selection.selectAll }));

  useResizeObserver(container, readView);

  // Whatever comes or goes above, the text that the user reads stands still.
  useLayoutEffect(() => {
    const scroller = getScroller();
    const { scrollTop, clientHeight, scrollHeight } = scroller;
    // The browser tells of it only with the next frame.
    const hasJustScrolled =
      scrollTop !== scrolledTo.current && scrollTop + clientHeight < scrollHeight - 1;

    // After scrolling by the user the position is left alone, and the event that follows will read
    // it. A position at the very bottom does not count as such, because the browser moves there by
    // itself when the content shrinks.
    if (layout.count === 0 || (hasBegun.current && hasJustScrolled)) {
      return;
    }

    // Happens once. `isAtEnd` starts as true and has to be cleared here, or the next lines would
    // pull the view to the end.
    if (!hasBegun.current && initialScrollIndex < layout.count - 1) {
      scroller.scrollTop = layout.getTop(initialScrollIndex);
      isAtEnd.current = false;
    } else if (isAtEnd.current) {
      scroller.scrollTop = scroller.scrollHeight;
    } else if (anchor.current) {
      // If the line began at 5,000 with 12 pixels scrolled past and now begins at 1,000, the
      // position becomes 1,012. When the line itself is gone, the position stays as it is.
      const index = findLogLineIndexByIdentifier(logLines, anchor.current.line);

      if (index !== -1) {
        scroller.scrollTop = layout.getTop(index) + anchor.current.offset;
      }
    }

    // Read back and not taken from what was set, because the browser limits and may round it. A
    // difference would look like scrolling by the user.
    scrolledTo.current = scroller.scrollTop;
    hasBegun.current = true;
  }, [layout, logLines, initialScrollIndex]);

  useEffect(() => onRangeChanged({ start, end }), [start, end, onRangeChanged]);

  // From 100 to 110 in view, 70 to 140 are drawn. Without lines the length is not above 0, which
  // gives an empty array.
  const indexes = Array.from(
    { length: Math.min(end + overscan, layout.count - 1) - Math.max(start - overscan, 0) + 1 },
    (_, position) => Math.max(start - overscan, 0) + position,
  );
  // Rows at the ends of the selection must not leave the page, or the browser would lose it.
  // Sorting keeps the page in the order of the log, and the set prevents two rows with one key.
  const drawn = [...new Set([...indexes, ...selection.ends.map(({ index }) => index)])].toSorted(
    (one, other) => one - other,
  );

  return (
    <div
      className={`LogList ${wrapLines ? "wrapped" : ""}`}
      ref={container}
      role="log"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
      tabIndex={0}
      onScroll={({ currentTarget: { scrollTop, clientHeight } }) => {
        readView();

        // Holds for every scroll event in this area, so the callback can be called many times in a
        // row.
        if (scrollTop < 2 * clientHeight) {
          onNearTop?.();
        }
      }}
      onMouseDown={selection.onMouseDown}
      onCopy={selection.onCopy}
      onKeyDown={(event) => {
        // The browser's own command would select the whole page, and of the log just the rows that
        // are drawn.
        if (isKeyOfCode("KeyA", event) && (isMac ? event.metaKey : event.ctrlKey)) {
          event.preventDefault();
          selection.selectAll();
        }
      }}
    >
      <span className="measure" ref={measure}>
        {"0".repeat(100)}
      </span>
      <div className="lines" style={{ height: layout.totalHeight, minWidth: contentWidth }}>
        {drawn.map((index) => {
          // The key comes from the line and not from the index, so a row keeps its element, and a
          // selection in it, when lines above come or go.
          const line = logLines[index] as LogLine;
          const top = layout.getTop(index);

          return (
            <Row
              key={getLogLineKey(line)}
              line={line}
              index={index}
              top={top}
              height={layout.getTop(index + 1) - top}
              parts={(widths[index] ?? 0) > longestWholeLine ? getParts(line, index) : undefined}
              itemContent={itemContent}
            />
          );
        })}
      </div>
    </div>
  );
};

/**
 * The layout computes with the same `lineHeight`, `tabSize` and `padding`, so rows fit their text
 * only while these are used here. `overflow-anchor` is off because the browser's own correction
 * would add to that of the layout effect. The measured text is hidden but not removed, as it needs
 * a size. Wrapped text breaks at any character, which lets heights follow from widths.
 */
export const logListStylesheet = asStylesheet({
  id: "terminal/pod-logs/list",
  css: `
.LogList {
  position: relative;
  flex: 1;
  min-height: 0;
  overflow: auto;
  overflow-anchor: none;
  outline-offset: -2px;
  font: 12px/${lineHeight}px var(--font-terminal);
  tab-size: ${tabSize};

  > .measure { position: fixed; visibility: hidden; }

  > .lines {
    position: relative;

    > * {
      position: absolute;
      top: var(--log-line-top);
      box-sizing: border-box;
      min-width: 100%;
      height: var(--log-line-height);
      padding: 0 ${padding}px;
      white-space: pre;

      &:hover { background: var(--backgroundSecondary); }

      > .part { position: absolute; white-space: pre; }
    }
  }

  &.wrapped > .lines > * {
    width: 100%;
    white-space: break-spaces;
    word-break: break-all;
  }
}
`,
});
