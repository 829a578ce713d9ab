/*
 * Draws folder entries as rows of a listbox and turns keys and clicks into a selection. The
 * selection itself lives in the rows' ariaSelected; entries and rows share their indexes, so both
 * are replaced together. Each change goes through one function, which also moves the keyboard
 * position, scrolls and tells the owner, who then reads the selected entries back.
 */
import type { FolderEntry } from "../../dialogs/requests.ts";
import { element } from "./element.ts";
import { createTypeAhead } from "./type-ahead.ts";

/** A list of files and folders in which the user selects one or, if `isMultiple`, several. */
export type FileList = {
  readonly element: HTMLElement;
  readonly show: (entries: readonly FolderEntry[], selectedName?: string) => void;
  readonly selected: () => readonly FolderEntry[];
};

const rowsOfPage = 15;
const units = ["B", "kB", "MB", "GB", "TB"];
const dates = new Intl.DateTimeFormat(undefined, { dateStyle: "medium", timeStyle: "short" });

/**
 * Steps by thousands, with one decimal only below 10 of a larger unit: 1500 gives power 1 and "1.5
 * kB", 25000 gives "25 kB". Raising the size to at least 1 keeps the logarithm of 0 out, so an
 * empty file shows "0 B".
 */
const sizeText = (size: number) => {
  const power = Math.min(Math.floor(Math.log10(Math.max(size, 1)) / 3), units.length - 1);
  const number = size / 1000 ** power;

  return `${number.toFixed(power > 0 && number < 10 ? 1 : 0)} ${units[power]}`;
};

const drawRow = ({ name, isFolder, size, changedAt }: FolderEntry) =>
  element(
    "div",
    { role: "option", ariaSelected: "false" },
    element("i", { className: `icon ${isFolder ? "folder" : "file"}` }),
    element("span", { className: "name" }, name),
    element("small", {}, isFolder || size === undefined ? "" : sizeText(size)),
    element("small", {}, changedAt ? dates.format(changedAt) : ""),
  );

export const createFileList = (options: {
  readonly isMultiple: boolean;
  readonly onSelect: () => void;
  /** Enter or a double click on what is selected. */
  readonly onOpen: () => void;
}): FileList => {
  const { isMultiple, onSelect, onOpen } = options;
  const findTyped = createTypeAhead();
  let entries: readonly FolderEntry[] = [];
  let rows: readonly HTMLElement[] = [];
  /** Where the keyboard is, and where it or the pointer began to select a range. */
  let current = -1;
  let start = 0;

  const isSelected = (index: number) => rows[index]?.ariaSelected === "true";

  // The test may read a row's present state, as that of toggle does, because it is evaluated for a
  // row before that row changes. An index of -1 leaves no active row.
  const select = (index: number, isNowSelected: (index: number) => boolean) => {
    for (const [index, row] of rows.entries()) {
      if (isSelected(index) !== isNowSelected(index)) {
        row.ariaSelected = String(isNowSelected(index));
      }
    }

    current = index;
    list.ariaActiveDescendantElement = rows[index] ?? null;
    rows[index]?.scrollIntoView({ block: "nearest" });
    onSelect();
  };

  const selectOne = (index: number) => {
    start = index;
    select(index, (other) => other === index);
  };

  // Leaves the start where it is, so the range can turn around: from 4, extending to 6 selects 4
  // to 6, and then to 2 selects 2 to 4.
  const selectRange = (index: number) =>
    select(index, (other) => Math.min(start, index) <= other && other <= Math.max(start, index));

  const toggle = (index: number) => {
    start = index;
    select(index, (other) => isSelected(other) !== (other === index));
  };

  const onKey = (event: KeyboardEvent) => {
    const steps: Readonly<Record<string, number>> = {
      ArrowDown: current + 1,
      ArrowUp: current - 1,
      PageDown: current + rowsOfPage,
      PageUp: current - rowsOfPage,
      Home: 0,
      End: rows.length - 1,
    };
    const step = steps[event.key];
    const names = entries.map(({ name }) => name);
    // Asked for every key, even those handled otherwise, since keys such as the arrows make it
    // forget the letters typed so far.
    const typed = findTyped(event, names, current);

    if (event.key === "Enter") {
      onOpen();
    } else if (step !== undefined) {
      // Stops at the ends instead of wrapping: PageUp from row 3 gives -12, thus 0. In an empty
      // list this is 0 too, which matches no row.
      const index = Math.max(0, Math.min(step, rows.length - 1));
      (isMultiple && event.shiftKey ? selectRange : selectOne)(index);
    } else if (typed !== undefined) {
      selectOne(typed);
    } else if (isMultiple && event.ctrlKey && event.key.toLowerCase() === "a") {
      select(current, () => true);
    } else {
      // Other keys keep their default action, such as Tab.
      return;
    }

    event.preventDefault();
  };

  const rowOf = ({ target }: Event) =>
    rows.findIndex((row) => target instanceof Node && row.contains(target));

  const list = element("div", {
    className: "files",
    role: "listbox",
    tabIndex: 0,
    ariaLabel: "Files and folders",
    ariaMultiSelectable: String(isMultiple),
    onkeydown: onKey,
    onclick: (event) => {
      const choose = event.shiftKey ? selectRange : event.ctrlKey ? toggle : selectOne;
      (isMultiple ? choose : selectOne)(rowOf(event));
    },
    ondblclick: (event) => {
      if (rowOf(event) >= 0) {
        onOpen();
      }
    },
  });

  return {
    element: list,
    show: (shown, selectedName) => {
      entries = shown;
      rows = shown.map(drawRow);
      list.replaceChildren(...rows);
      // A name that is absent or not found gives -1, which selects nothing but still calls
      // onSelect.
      selectOne(shown.findIndex(({ name }) => name === selectedName));
    },
    selected: () => entries.filter((_, index) => isSelected(index)),
  };
};
