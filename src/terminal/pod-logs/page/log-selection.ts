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

const partOf = (node: Node | null): HTMLElement | null =>
  (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>(
    "[data-part-start]",
  ) ?? null;

/** Where the piece of a long line begins that a node is in. */
const getPartStart = (node: Node | null) => Number(partOf(node)?.dataset.partStart ?? 0);

/** How much of a line's text is before a place in its row. */
const getPosition = (node: Node, offset: number): number => {
  const range = document.createRange();
  range.setStart(partOf(node) ?? (rowOf(node) as Node), 0);
  range.setEnd(node, offset);

  return getPartStart(node) + range.toString().length;
};

/** What stays in the page: a line, and the piece of it that begins there if it is a long one. */
type End = { readonly line: LogLineIdentifier; readonly partStart: number };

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
  const [selected, setSelected] = useState<readonly End[]>([]);
  const latestLines = useRef(logLines);
  latestLines.current = logLines;
  /** Why lines stay though the page's selection does not reach them yet. */
  const isUnderWay = useRef<"dragging" | "selecting all" | undefined>(undefined);

  const select = (...ends: readonly (readonly [index: number, partStart: number])[]) =>
    setSelected(
      ends.flatMap(([index, partStart]) => {
        const line = latestLines.current[index];

        return line ? [{ line: createLogLineIdentifier(line), partStart }] : [];
      }),
    );

  useEffect(() => {
    const followSelection = () => {
      const selection = document.getSelection();
      const nodes = [selection?.anchorNode ?? null, selection?.focusNode ?? null];

      if (getSelectionRangeFromBrowserSelection(container.current)) {
        select(
          ...nodes.map(
            (node) =>
              [
                Number(getLogLineIndexFromNode(node, container.current)),
                getPartStart(node),
              ] as const,
          ),
        );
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
    const first = rows?.[0]?.querySelector("[data-part-start]") ?? rows?.[0];
    const lastRow = rows?.[rows.length - 1];
    const last = [...(lastRow?.querySelectorAll("[data-part-start]") ?? [])].at(-1) ?? lastRow;

    if (isUnderWay.current === "selecting all" && selected.length > 0 && first && last) {
      isUnderWay.current = undefined;
      document.getSelection()?.setBaseAndExtent(first, 0, last, last.childNodes.length);
    }
  }, [container, selected]);

  return {
    /** The lines that have to stay in the page. */
    ends: selected
      .map(({ line, partStart }) => ({
        index: findLogLineIndexByIdentifier(logLines, line),
        partStart,
      }))
      .filter(({ index }) => index !== -1),

    selectAll: () => {
      isUnderWay.current = "selecting all";
      select([0, 0], [logLines.length - 1, Number.POSITIVE_INFINITY]);
    },

    onMouseDown: ({ target, button }: MouseEvent) => {
      const index = getLogLineIndexFromNode(target as Node, container.current);

      if (button === 0 && index !== undefined) {
        isUnderWay.current = "dragging";
        select([index, getPartStart(target as Node)]);
      }
    },

    /** Copies also what is not in the page. */
    onCopy: (event: ClipboardEvent) => {
      const lines = getSelectionRangeFromBrowserSelection(container.current);

      if (!lines) {
        return;
      }

      const range = (document.getSelection() as Selection).getRangeAt(0);
      const start = getPosition(range.startContainer, range.startOffset);
      const end = getPosition(range.endContainer, range.endOffset);
      const texts = logLines.slice(lines.start, lines.end + 1).map(toText);
      const last = texts.pop() ?? "";

      event.preventDefault();
      event.clipboardData.setData(
        "text/plain",
        [...texts, last.slice(0, end)].join("\n").slice(start),
      );
    },
  };
};
