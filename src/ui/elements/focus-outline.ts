import { asStylesheet } from "#ui/stylesheets/contracts.ts";

/**
 * Shows which element has the focus of the keyboard, unless a class of that element does. Blue alone
 * would be too faint in light themes. Half of the line lies inside, as what is around may cut the rest off.
 */
export const focusOutlineStylesheet = asStylesheet({
  id: "ui/elements/focus-outline.css",
  css: `:where(:focus-visible) {
  outline: 2px solid color-mix(in srgb, var(--blue), var(--textColorAccent));
  outline-offset: -1px;
}`,
});
