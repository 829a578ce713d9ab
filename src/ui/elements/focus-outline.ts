import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * A box around a text field can show its focus: `<Label className="focus-frame"><Input /></Label>`. The field
 * has no line of its own then.
 *
 * Half of the line around the element that has the focus of the keyboard lies inside it: areas clip what
 * stands out, and nothing would be left around an element that fills one.
 */
export const focusOutlineStylesheet = asStylesheet({
  id: "ui/elements/focus-outline.css",
  css: `
:where(:focus-visible) { outline-offset: -1px }
.focus-frame:focus-within:not(:disabled) { border-color: var(--colorInfo) }
.focus-frame :is(input, textarea):focus-visible { outline: none }
`,
});
