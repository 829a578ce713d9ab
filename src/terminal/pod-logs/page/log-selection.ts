import {
  type ClipboardEvent,
  type MouseEvent,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import type { LogLine } from "../contracts.ts";
import {
  createLogLineIdentifier,
  findLogLineIndexByIdentifier,
  type LogLineIdentifier,
} from "../line-identifiers.ts";

type Range = { readonly start: number; readonly end: number };

const rowOf = (node: Node | null): HTMLElement | null =>
  (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>(
    "[data-log-line-index]",
  ) ?? null;

/** The line that a node is in, if it is in the list. */
export const getLogLineIndexFromNode = (
  node: Node | null,
  container: HTMLElement | null,
): number | undefined => {
  const row = rowOf(node);

  return row && container?.contains(row) ? Number(row.dataset.logLineIndex) : undefined;
};

/** The lines that the page's selection reaches from and to. */
export const getSelectionRangeFromBrowserSelection = (
  container: HTMLElement | null,
): Range | undefined => {
  const selection = document.getSelection();

  if (!selection || selection.isCollapsed) {
    return undefined;
  }

  const anchor = getLogLineIndexFromNode(selection.anchorNode, container);
  const focus = getLogLineIndexFromNode(selection.focusNode, container);

  return anchor === undefined || focus === undefined
    ? undefined
    : { start: Math.min(anchor, focus), end: Math.max(anchor, focus) };
};

/** All but what a range leaves out of a row. */
const readRow = (node: Node, cut: (range: globalThis.Range) => void): string => {
  const range = document.createRange();
  range.selectNodeContents(rowOf(node) as Node);
  cut(range);

  return range.toString();
};

/**
 * Lets users select more lines than are in the page. The page keeps the selection itself, as long as its first
 * and its last line are there, so these always are.
 */
export const useLogSelection = ({
  container,
  logLines,
  toText,
}: {
  readonly container: RefObject<HTMLElement | null>;
  readonly logLines: readonly LogLine[];
  readonly toText: (line: LogLine) => string;
}) => {
  const [selected, setSelected] = useState<readonly LogLineIdentifier[]>([]);
  const latestLines = useRef(logLines);
  latestLines.current = logLines;
  /** Why lines stay though the page's selection does not reach them yet. */
  const isUnderWay = useRef<"dragging" | "selecting all" | undefined>(undefined);

  const select = (...indexes: readonly number[]) =>
    setSelected(
      indexes
        .map((index) => latestLines.current[index])
        .filter((line) => line !== undefined)
        .map(createLogLineIdentifier),
    );

  useEffect(() => {
    const followSelection = () => {
      const range = getSelectionRangeFromBrowserSelection(container.current);

      if (range) {
        select(range.start, range.end);
      } else if (!isUnderWay.current) {
        setSelected((current) => (current.length === 0 ? current : []));
      }
    };
    const stopListening = addWindowEventListener("mouseup", () => {
      isUnderWay.current = undefined;
    });
    document.addEventListener("selectionchange", followSelection);

    return () => {
      stopListening();
      document.removeEventListener("selectionchange", followSelection);
    };
  }, [container]);

  useLayoutEffect(() => {
    const rows = container.current?.querySelectorAll("[data-log-line-index]");
    const [first, last] = [rows?.[0], rows?.[rows.length - 1]];

    if (isUnderWay.current === "selecting all" && selected.length > 0 && first && last) {
      isUnderWay.current = undefined;
      document.getSelection()?.setBaseAndExtent(first, 0, last, last.childNodes.length);
    }
  }, [container, selected]);

  return {
    /** The lines that have to stay in the page. */
    ends: selected
      .map((line) => findLogLineIndexByIdentifier(logLines, line))
      .filter((index) => index !== -1),

    selectAll: () => {
      isUnderWay.current = "selecting all";
      select(0, logLines.length - 1);
    },

    onMouseDown: ({ target, button }: MouseEvent) => {
      const index = getLogLineIndexFromNode(target as Node, container.current);

      if (button === 0 && index !== undefined) {
        isUnderWay.current = "dragging";
        select(index);
      }
    },

    /** Copies also what is not in the page. */
    onCopy: (event: ClipboardEvent) => {
      const range = getSelectionRangeFromBrowserSelection(container.current);

      if (!range || range.start === range.end) {
        return;
      }

      const { startContainer, startOffset, endContainer, endOffset } = (
        document.getSelection() as Selection
      ).getRangeAt(0);

      event.preventDefault();
      event.clipboardData.setData(
        "text/plain",
        [
          readRow(startContainer, (row) => row.setStart(startContainer, startOffset)),
          ...logLines.slice(range.start + 1, range.end).map(toText),
          readRow(endContainer, (row) => row.setEnd(endContainer, endOffset)),
        ].join("\n"),
      );
    },
  };
};
