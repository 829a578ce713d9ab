/*
 * Styles menus in two sheets of the same layer. The first places a Menu at the sides named by its
 * classes, or leaves that to the inline style in a portal. The second lays out MenuActions as a
 * column or a toolbar, and shows a SubMenu while its item is hovered or holds the focus.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * `.portal` has to follow the four sides: at equal weight the later rule wins, and resets `right`
 * and `bottom`. Its margin is 0 because `#place` adds the gap itself.
 */
export const menuStylesheet = asStylesheet({
  id: "ui/components/menus/menu.css",
  css: `
@layer components {
  .Menu {
    position: absolute;
    z-index: 101;
    margin: 8px 0;
    border: 1px solid var(--borderColor);
    border-radius: 4px;
    background: var(--backgroundSecondary);
    box-shadow: 0 4px 16px var(--boxShadow);

    &:empty { display: none; }
    &.left { left: 0; }
    &.right { right: 0; }
    &.top { bottom: 100%; }
    &.bottom { top: 100%; }
    &.portal { position: fixed; right: auto; bottom: auto; margin: 0; }
    &.SubMenu { position: static; }
  }

  .MenuItem { text-decoration: none; }
  .Menu:not(.toolbar) > .MenuItem:focus-visible { outline: none; }
  .MenuItem.spacer { height: 1px; margin: 4px 0; background: var(--borderColor); }
  .MenuItem.disabled { pointer-events: none; }
}
`,
});

/**
 * Three classes outweigh the two of `.Menu.SubMenu`, so a SubMenu is absolute here, not static.
 */
export const menuActionsStylesheet = asStylesheet({
  id: "ui/components/menus/menu-actions.css",
  css: `
@layer components {
  .MenuActions {
    &.flex:not(.toolbar) { flex-direction: column; }

    .MenuItem > .SubMenu {
      position: absolute;
      top: 0;
      right: 100%;
      margin: 0;
      visibility: hidden;
      opacity: 0;
      transition: opacity 150ms 150ms, visibility 0s 150ms;
    }

    .MenuItem:is(:hover, :focus-within) > .SubMenu { visibility: visible; opacity: 1; }

    /* Tab leads into it at once. */
    .MenuItem:focus-within > .SubMenu { transition: none; }

    &.toolbar {
      position: static;
      margin: 0 0 0 calc(var(--margin) * 2);
      border: 0;
      background: none;
      box-shadow: none;

      > .MenuItem {
        > .title { display: none; }

        > .SubMenu {
          top: calc(100% + 8px);
          right: 8px;

          /* On its way there the pointer leaves the item nowhere. */
          &::before { position: absolute; bottom: 100%; width: 100%; height: 8px; content: ""; }
        }
      }
    }
  }
}
`,
});
