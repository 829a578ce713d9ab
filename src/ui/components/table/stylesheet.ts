/*
 * Puts the look and layout of the table into one text of CSS and hands it over under an id. The
 * outer box is a flex column whose body scrolls both ways. Head and rows are separate grids: their
 * cells line up because both read the same `--table-columns` and `--table-width`, which are set
 * outside this text. The head sticks to the top, while the pinned ends and the name stick to the
 * sides. These sticky cells inherit their background from the head or row, so a change of its
 * colour reaches them, and it has to be opaque to hide what scrolls below.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * Some numbers depend on each other. The 36px of the head return in the scroll padding and scroll
 * margins, and the 40px there match the `left` of a name beside a pinned cell. Layers go from 2
 * for the name over 3 for pinned cells and a row's outline and 4 for the head to 5 for the corner.
 * `50cqi` is half the width of the body, which is the container: at 400px, a name of 260px gets
 * min(40, 200 - 260) = -60px, so it ends at 200px. At 1000px, it gets min(40, 240) = 40px and
 * stays whole.
 */
export const tableStylesheet = asStylesheet({
  id: "ui/components/table/table.css",
  css: `
@layer components {
  .DataTable {
    position: relative;
    display: flex;
    flex: 1;
    flex-direction: column;
    min-height: 0;

    &.fitsRows { flex: none }
  }

  .DataTableBody {
    flex: 1;
    min-height: 0;
    overflow: auto;
    container-type: inline-size;
    /* What gets the focus must not hide below the head, nor below the ends that stay in view. */
    scroll-padding: 36px 40px 0;
    background: var(--itemListBackground);

    &:focus-visible { outline-offset: -2px }
  }

  .DataTableHead, .DataTableRow {
    display: grid;
    grid-template-columns: var(--table-columns);
    min-width: var(--table-width);
  }

  /* The ends of a row, such as its check box and its menu, stay in view while it is scrolled sideways. */
  .DataTableHead, .DataTableRow {
    > .pinned:first-child, > .pinned:last-child {
      position: sticky;
      z-index: 3;
      right: 0;
      left: 0;
      overflow: visible;
      background: inherit;

      /* What lies below them fades out. */
      &::after {
        position: absolute;
        top: 0;
        bottom: 0;
        width: 8px;
        background: inherit;
        content: "";
        pointer-events: none;
      }
    }

    > .pinned:first-child::after {
      left: 100%;
      mask: linear-gradient(to left, transparent, black);
    }

    > .pinned:last-child::after {
      right: 100%;
      mask: linear-gradient(to right, transparent, black);
    }

    /* They are always in view, so nothing is scrolled when something in them gets the focus. */
    > .pinned:first-child { &:focus, :focus { scroll-margin-inline: -40px 40px } }
    > .pinned:last-child { &:focus, :focus { scroll-margin-inline: 40px -40px } }
  }

  /* So does the name beside them. Of one that would leave no room for others, only the end does. */
  .DataTableHead, .DataTableRow {
    > [data-column-id="name"]:first-child, > .pinned:first-child + [data-column-id="name"] {
      position: sticky;
      z-index: 2;
      left: min(0px, 50cqi - var(--table-name-width));
      background: inherit;
    }

    > .pinned:first-child + [data-column-id="name"] {
      left: min(40px, 50cqi - var(--table-name-width));
    }
  }

  .DataTableHead :focus { scroll-margin-block: -36px 36px }

  .DataTableHead {
    position: sticky;
    z-index: 4;
    top: 0;
    height: 36px;
    border-bottom: 1px solid var(--borderColor);
    background: var(--tableHeaderBackground);
    color: var(--textColorAccent);
    font-weight: 600;
  }

  .DataTableHeadCell {
    position: relative;
    display: flex;
    min-width: 0;
  }

  .DataTableHeadOwn {
    align-items: center;
    padding: 0 8px;
  }

  .DataTableHeadContent {
    display: flex;
    flex: 1;
    align-items: center;
    gap: 4px;
    min-width: 0;
    padding: 0 8px;
  }

  /* The arrow of a sorted column finds room beside its name. */
  .DataTableSortIcon:last-child { margin: 0 -8px 0 -2px; }

  .DataTableHeadText {
    overflow: hidden;
    text-overflow: ellipsis;
    white-space: nowrap;

    ~ :is(button, [role="button"]) { position: relative }
  }

  .DataTableSeparator {
    position: absolute;
    z-index: 1;
    top: 0;
    right: -4px;
    width: 9px;
    height: 100%;
    cursor: col-resize;
    touch-action: none;

    &::after {
      position: absolute;
      top: 10px;
      left: 4px;
      width: 1px;
      height: 16px;
      background: var(--borderColor);
      content: "";
    }

    /* That of the last column must not make the table wider. */
    .DataTableHeadCell:last-child > & { right: 0; width: 5px; }

    &:hover::after { background: var(--columnResizerColor) }

    /* While it is dragged, a line runs down the whole table. */
    &:active::after {
      top: 0;
      height: 100vh;
      background: var(--primary);
    }
  }

  .DataTableRow {
    position: relative;
    background: var(--itemListBackground);
    border-bottom: 1px solid var(--borderFaintColor);

    &:hover { background: var(--tableBgcStripe) }
    &:focus-visible { outline: none }

    /* Its menu stays where it opened when the row gets another place. */
    &:is(:focus-visible, [data-shows-menu], :has([aria-haspopup="menu"][aria-expanded="true"]))::after {
      /* A line around the row itself would lie below the cells that stay in view. */
      position: absolute;
      z-index: 3;
      inset: 0;
      border: 1px solid var(--primary);
      content: "";
      pointer-events: none;
    }
    /* Ticked. Opaque, since the cells that stay in view have it from here. */
    &:has(.Checkbox[aria-checked="true"]) {
      background: light-dark(
        color-mix(in srgb, var(--primary) 12%, var(--itemListBackground)),
        color-mix(in srgb, var(--primary) 20%, var(--itemListBackground))
      );
    }
    &[data-selected="true"] {
      background: var(--tableBgcSelected);
      color: var(--tableSelectedRowColor);
    }
  }

  /* Beside the menus of the rows. */
  .DataTableCorner {
    position: absolute;
    z-index: 5;
    right: 64px;
    bottom: 24px;
    /* In a low table, it must not cover the head. */
    max-height: calc(100% - 60px);
    overflow: clip;
  }

  /* So that the last rows can be scrolled out from below the corner. */
  .DataTable:has(> .DataTableCorner button) .DataTableRows:has([role="row"]) { margin-bottom: 64px }

  .DataTableCell {
    overflow: hidden;
    align-content: center;
    min-width: 0;
    padding: 0 8px;
    text-overflow: ellipsis;
    white-space: nowrap;
  }
}
`,
});
