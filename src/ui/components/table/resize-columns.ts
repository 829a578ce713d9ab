import type { PointerEvent } from "react";
import { type AnyColumn, getTracks, getWidth, type Tracks } from "./columns.ts";
import type { DrawnTable } from "./drawn-table.ts";
import type { TableState } from "./table-state.ts";

type Sizes = TableState["columnSizing"];

/** Custom properties of a table that all of its rows follow, without being rendered. */
export const getWidthStyle = ({ tracks, width, nameWidth }: Tracks) => ({
  "--table-columns": tracks.join(" "),
  "--table-width": `${width}px`,
  "--table-name-width": `${nameWidth}px`,
});

/** All widths as they are drawn, so that the others stay when one of them changes. */
const measure = ({ columns, head }: DrawnTable): Sizes =>
  Object.fromEntries(
    columns.map(({ id }, index) => [
      id,
      head.current?.children[index]?.getBoundingClientRect().width ?? 0,
    ]),
  );

const draw = (
  { columns, element }: DrawnTable,
  columnSizing: Sizes,
  toTrack = (track: string, _index: number) => track,
) => {
  const drawn = getTracks(columns, {
    columnSizing,
    extraInfo: { userResizedColumnsManually: true },
  });

  for (const [name, value] of Object.entries(
    getWidthStyle({ ...drawn, tracks: drawn.tracks.map(toTrack) }),
  )) {
    element.current?.style.setProperty(name, value);
  }
};

const keep = (drawn: DrawnTable, { id }: AnyColumn, sizes: Sizes) => {
  draw(drawn, sizes);
  drawn.onStateChange((state) => ({
    ...state,
    columnSizing: { ...state.columnSizing, ...sizes },
    extraInfo: {
      userResizedColumnsManually: true,
      resizedColumnIds: [...new Set([...(state.extraInfo.resizedColumnIds ?? []), id])],
    },
  }));
};

/** Lets a column follow the pointer. The state hears of its width once the user lets go. */
export const resizeColumn = (
  drawn: DrawnTable,
  column: AnyColumn,
  { currentTarget: separator, pointerId, clientX }: PointerEvent<HTMLElement>,
): void => {
  const before = measure(drawn);
  let sizes = before;

  const follow = (event: globalThis.PointerEvent) => {
    const wanted = (before[column.id] ?? 0) + event.clientX - clientX;
    sizes = { ...before, [column.id]: getWidth(column, wanted) };
    draw(drawn, sizes);
  };

  const end = () => {
    separator.removeEventListener("pointermove", follow);

    if (sizes !== before) {
      keep(drawn, column, sizes);
    }
  };

  separator.setPointerCapture(pointerId);
  separator.addEventListener("pointermove", follow);
  separator.addEventListener("lostpointercapture", end, { once: true });
};

/** Makes a column as wide as the widest of what is drawn in it. */
export const fitColumnToContent = (drawn: DrawnTable, column: AnyColumn): void => {
  const before = measure(drawn);
  draw(drawn, before, (track, index) =>
    drawn.columns[index]?.id === column.id ? "max-content" : track,
  );
  const cells = drawn.element.current?.querySelectorAll(
    `[data-column-id="${CSS.escape(column.id)}"]`,
  );
  const widths = [...(cells ?? [])].map((cell) => Math.ceil(cell.getBoundingClientRect().width));
  keep(drawn, column, { ...before, [column.id]: getWidth(column, Math.max(...widths)) });
};
