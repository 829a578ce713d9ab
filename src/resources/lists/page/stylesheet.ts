/*
 * Styles what surrounds the rows of a list: the toolbar with its search and count, the message in
 * place of rows, and the links in cells. An empty toolbar takes no room.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * The `::before` of the count fills the first line at no width, so a text too wide for it wraps
 * below and is cut off whole. Rules outside of layers win over these.
 */
export const itemListStylesheet = asStylesheet({
  id: "resources/lists/item-list.css",
  css: `
@layer components {
  .ItemListToolbar {
    display: flex;
    flex: none;
    gap: 8px;
    align-items: center;
    height: 40px;
    padding: 0 8px;
    border-bottom: 1px solid var(--borderColor);
    background: var(--itemListToolbarBackground);
    anchor-name: --view-tools;

    &:empty { display: none }
  }

  /* Takes the free width, so that what comes after it stands at the end. */
  .ListSearch {
    flex: 1;
    min-width: 120px;

    > * { min-width: 0 }
    .SearchInput { max-width: 100% }
  }

  /* A text that does not fit wraps into a line that nobody sees. */
  .ItemCount {
    display: flex;
    flex-wrap: wrap;
    justify-content: flex-end;
    overflow: hidden;
    height: 100%;
    line-height: 40px;
    white-space: nowrap;

    &::before { height: 100%; content: "" }
  }

  /* All of the list below its head, wherever the columns are scrolled to. */
  .ListMessage {
    position: sticky;
    left: 0;
    height: calc(100% - 37px);
  }

  .ListLink {
    overflow: hidden;
    max-width: 100%;
    text-overflow: ellipsis;
    vertical-align: bottom;
  }
}
`,
});
