/*
 * Shows folder entries as a list that keeps only the rows near the visible part in the page. Keys
 * and clicks are turned into a row index, which passes through `selectOne`, `selectRange` or
 * `toggle` into `select`; that stores the new state, scrolls, redraws and then tells the caller.
 * The selection is kept as indexes into `entries`, so it means nothing once these are replaced,
 * and `show` sets it anew. Scrolling runs `draw` alone, which makes fresh rows from this state, so
 * nothing may be remembered in a row element.
 */
import type { FolderEntry } from "../../dialogs/requests.ts";
import { element } from "./element.ts";
import { createTypeAhead } from "./type-ahead.ts";

/** A list of files and folders in which the user selects one or, if `isMultiple`, several. */
type FileList = {
  readonly element: HTMLElement;
  /**
   * Replaces the entries and selects the one of that name, or nothing where none matches. This
   * calls `onSelect` too.
   */
  readonly show: (entries: readonly FolderEntry[], selectedName?: string) => void;
  /**
   * In the order of the list, not in the order of selecting.
   */
  readonly selected: () => readonly FolderEntry[];
};

/**
 * In pixels. Rows are placed by it and the scroll position is divided by it, so a row of another
 * height would break both.
 */
const rowHeight = 26;
/** Drawn above and below what is seen, so that scrolling shows no gaps. */
const spareRows = 15;

const units = ["B", "kB", "MB", "GB", "TB"];
const dates = new Intl.DateTimeFormat(undefined, { dateStyle: "medium", timeStyle: "short" });

/**
 * Steps are of 1000: for 1,500,000 the logarithm is about 6.18, a third of it rounds down to 2,
 * and so the text is "1.5 MB". Raising the size to at least 1 keeps an empty file at "0 B", as the
 * logarithm of 0 is no usable index.
 */
const sizeText = (size: number) => {
  const power = Math.min(Math.floor(Math.log10(Math.max(size, 1)) / 3), units.length - 1);
  const number = size / 1000 ** power;

  // One decimal only below 10 and above bytes: 1500 gives "1.5 kB", 15000 gives "15 kB".
  return `${number.toFixed(power > 0 && number < 10 ? 1 : 0)} ${units[power]}`;
};

/**
 * Gives four cells even where a text is empty, since the style sheet lays out each row in four
 * columns.
 */
const drawContent = ({ name, isFolder, size, changedAt }: FolderEntry) => [
  element("i", { className: `icon ${isFolder ? "folder" : "file"}` }),
  element("span", { className: "name" }, name),
  element("small", {}, isFolder || size === undefined ? "" : sizeText(size)),
  element("small", {}, changedAt ? dates.format(changedAt) : ""),
];

export const createFileList = (options: {
  readonly isMultiple: boolean;
  readonly onSelect: () => void;
  /** Enter or a double click on what is selected. */
  readonly onOpen: () => void;
  /** Backspace, which leads back out of the folder. */
  readonly onLeave: () => void;
}): FileList => {
  const { isMultiple, onSelect, onOpen, onLeave } = options;
  const findTyped = createTypeAhead();
  let entries: readonly FolderEntry[] = [];
  let selected: ReadonlySet<number> = new Set();
  /** Where the keyboard is, and where it or the pointer began to select a range. */
  let current = -1;
  // The end of a range that stays put: `selectRange` leaves it alone, so that further steps with
  // Shift grow or shrink the same range.
  let start = 0;

  // The position counts from 1 and is what `indexOf` reads back after a click. The set size tells
  // assistive technology of the rows that are not drawn.
  const drawRow = (entry: FolderEntry, index: number) => {
    const row = element("div", { role: "option" }, ...drawContent(entry));
    row.ariaSelected = String(selected.has(index));
    row.ariaPosInSet = String(index + 1);
    row.ariaSetSize = String(entries.length);
    row.style.top = `${index * rowHeight}px`;
    row.style.height = `${rowHeight}px`;

    return row;
  };

  /** Draws the rows in sight alone: folders may hold thousands. */
  const draw = () => {
    // Scrolled to 2600 in a list 260 high, row 100 is the first in sight, so rows 85 to 124 are
    // drawn. `slice` cuts off what lies beyond the last entry.
    const first = Math.max(0, Math.floor(list.scrollTop / rowHeight) - spareRows);
    const last = Math.ceil((list.scrollTop + list.clientHeight) / rowHeight) + spareRows;
    const rows = entries.slice(first, last).map((entry, offset) => drawRow(entry, first + offset));

    // The full height, as if all rows were there, gives the scroll bar its true length.
    content.style.height = `${entries.length * rowHeight}px`;
    content.replaceChildren(...rows);
    // The focus stays on the list itself, so this names the current row. It must be set again
    // after each redraw, as the row is a new element, and is null while that row is not drawn.
    list.ariaActiveDescendantElement = rows[current - first] ?? null;
  };

  // Every change of the selection ends here. `index` need not be among `indexes`: a row that was
  // just toggled off is still where the keyboard is.
  const select = (index: number, indexes: Iterable<number>) => {
    current = index;
    selected = new Set(indexes);

    if (index >= 0) {
      const top = index * rowHeight;
      const lowest = top + rowHeight - list.clientHeight;
      // Scrolls no further than needed. In a list 260 high, row 20 lies at 520 and is wholly seen
      // from 286 to 520: a position of 0 becomes 286, 600 becomes 520, and 400 stays.
      list.scrollTop = Math.min(top, Math.max(lowest, list.scrollTop));
    }

    // Needed even after scrolling, because no scroll event comes where the position has not
    // changed.
    draw();
    onSelect();
  };

  const selectOne = (index: number) => {
    start = index;
    select(index, index < 0 ? [] : [index]);
  };

  // With the start at 5 and the index at 2, it selects 2, 3, 4 and 5. Whatever else was selected
  // is dropped.
  const selectRange = (index: number) => {
    const first = Math.min(start, index);
    const length = Math.abs(start - index) + 1;
    select(
      index,
      Array.from({ length }, (_, offset) => first + offset),
    );
  };

  // Adds the row if it is missing and removes it if it is there: 3 turns {1, 3} into {1}, and 4
  // turns it into {1, 3, 4}.
  const toggle = (index: number) => {
    start = index;
    select(index, selected.symmetricDifference(new Set([index])));
  };

  const onKey = (event: KeyboardEvent) => {
    const page = Math.floor(list.clientHeight / rowHeight);
    const steps: Readonly<Record<string, number>> = {
      ArrowDown: current + 1,
      ArrowUp: current - 1,
      PageDown: current + page,
      PageUp: current - page,
      Home: 0,
      End: entries.length - 1,
    };
    const step = steps[event.key];
    const names = entries.map(({ name }) => name);
    const typed = findTyped(event, names, current);

    if (event.key === "Enter") {
      onOpen();
    } else if (event.key === "Backspace") {
      onLeave();
    } else if (step !== undefined) {
      // Steps beyond either end stop at the last or first row. With nothing current, the arrow up
      // asks for -2 and gets 0.
      const index = Math.max(0, Math.min(step, entries.length - 1));
      (isMultiple && event.shiftKey ? selectRange : selectOne)(index);
    } else if (typed !== undefined) {
      selectOne(typed);
    } else if (isMultiple && event.ctrlKey && event.key.toLowerCase() === "a") {
      select(current, entries.keys());
    } else {
      // Leaves the key to the browser and the dialog around, which need Tab and Escape.
      return;
    }

    event.preventDefault();
  };

  // Gives -1 for a click beside the rows, which `selectOne` takes as selecting nothing.
  const indexOf = ({ target }: Event) => {
    const row = target instanceof Element && target.closest("[role=option]");

    return row ? Number(row.ariaPosInSet) - 1 : -1;
  };

  const content = element("div", { role: "presentation" });
  const list = element(
    "div",
    {
      className: "files",
      role: "listbox",
      tabIndex: 0,
      ariaLabel: "Files and folders",
      ariaMultiSelectable: String(isMultiple),
      onkeydown: onKey,
      onscroll: draw,
      // Selects before it opens, so that `onOpen` finds the clicked row in the selection. Without
      // `isMultiple`, Shift and Ctrl make no difference.
      onclick: (event) => {
        const choose = event.shiftKey ? selectRange : event.ctrlKey ? toggle : selectOne;
        (isMultiple ? choose : selectOne)(indexOf(event));

        // The browser tells no double click where the first one has redrawn the row.
        if (event.detail % 2 === 0 && selected.size > 0) {
          onOpen();
        }
      },
    },
    content,
  );

  return {
    element: list,
    show: (shown, selectedName) => {
      // The entries must be in place before `selectOne`, which draws them. The list is scrolled to
      // its top first, because selecting nothing does not scroll.
      entries = shown;
      list.scrollTop = 0;
      selectOne(shown.findIndex(({ name }) => name === selectedName));
    },
    selected: () => entries.filter((_, index) => selected.has(index)),
  };
};
