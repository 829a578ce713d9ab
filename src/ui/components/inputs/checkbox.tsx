/*
 * Draws a box whose tick follows from one attribute: the component sets `aria-checked` from
 * `checked`, and the stylesheet selects on it to fill the box and draw the tick. It keeps no
 * state, so a click changes nothing in view until the caller passes another `checked`.
 */
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { ClickableDiv } from "#ui/elements/elements.ts";

export type CheckboxProps = ComponentProps<typeof ClickableDiv> & {
  readonly checked?: boolean | undefined;
};

/** A box with a tick in it, or without: `<Checkbox checked={isPicked} $onClick={pick} />` */
export const Checkbox = ({ checked = false, $className, ...props }: CheckboxProps) => (
  <ClickableDiv
    role="checkbox"
    aria-checked={checked}
    {...props}
    $className={["Checkbox", $className]}
  />
);

/**
 * The tick is no icon: `::after` is an empty box with only its right and bottom borders, turned by
 * 45 degrees.
 */
export const checkboxStylesheet = asStylesheet({
  id: "ui/components/inputs/checkbox.css",
  css: `
@layer components {
  .Checkbox {
    display: inline-block;
    position: relative;
    flex: none;
    width: 16px;
    height: 16px;
    border: 1px solid var(--inputControlBorder);
    border-radius: 3px;
    vertical-align: middle;

    &:hover { border-color: var(--inputControlHoverBorder); }

    &[aria-checked="true"] {
      border-color: var(--buttonPrimaryBackground);
      background: var(--buttonPrimaryBackground);

      &::after {
        position: absolute;
        top: 1px;
        left: 4px;
        width: 5px;
        height: 9px;
        border: solid white;
        border-width: 0 2px 2px 0;
        content: "";
        transform: rotate(45deg);
      }
    }
  }
}
`,
});
