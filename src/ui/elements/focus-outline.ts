import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * Half of the line around the element that has the focus of the keyboard lies inside it: areas clip what
 * stands out, and nothing would be left around an element that fills one.
 */
export const focusOutlineStylesheet = asStylesheet({
  id: "ui/elements/focus-outline.css",
  css: ":where(:focus-visible) { outline-offset: -1px }",
});
