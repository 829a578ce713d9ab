/*
 * Lays tables out with flex boxes: a column of rows, each a line of cells that share its width
 * equally unless an inline style says otherwise. Rows never shrink, so a table that is too tall
 * scrolls instead of squeezing them. Cells may shrink below their content, which is then cut off
 * with an ellipsis; in a nowrap cell, itself a flex box, the inner .content does that. Virtual
 * rows are positioned absolutely, and their inline height and transform place them.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

export const tableLegacyStylesheet = asStylesheet({
  id: "ui/components/table-legacy/table.css",
  css: `
@layer components {
  .Table {
    display: flex;
    flex-direction: column;
    min-width: 0;

    &.scrollable { overflow: auto }
    &.virtual { min-height: 0 }
    &.selectable .TableRow:hover { background: var(--tableBgcStripe) }
  }

  .TableHead, .TableRow {
    display: flex;
    flex: none;
    align-items: center;
    border-bottom: 1px solid var(--borderFaintColor);

    &.nowrap .TableCell { white-space: nowrap }
  }

  .TableHead {
    border-color: var(--borderColor);
    background: var(--tableHeaderBackground);
    color: var(--textColorAccent);
    font-weight: 600;

    &.flat { background: none }
    &.sticky {
      position: sticky;
      z-index: 1;
      top: 0;
    }
  }

  .TableRow {
    &.selected {
      background: var(--tableBgcSelected);
      color: var(--tableSelectedRowColor);
    }
    &.disabled { opacity: 0.5 }
  }

  .TableCell {
    flex: 1 0;
    min-width: 0;
    overflow: hidden;
    padding: 8px;
    text-overflow: ellipsis;

    &.scrollable { overflow: auto }
    &.sorting { white-space: nowrap }

    &.nowrap { display: flex; white-space: nowrap }
    &.nowrap > .content { min-width: 0; overflow: hidden; text-overflow: ellipsis }

    > .sortIcon {
      --icon-size: 16px;

      &:not(.enabled) { opacity: 0.5 }
    }
  }

  .VirtualList {
    min-height: 0;

    > .list { height: 100%; overflow: auto }
  }

  .VirtualListRow {
    position: absolute;
    width: 100%;

    > .TableRow { height: 100% }
  }
}
`,
});
