import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * Clicks anywhere on the nearest element around with a position are for one with this class, but for those on what
 * follows it and has a position, too. So a card can be clicked that has buttons, as no button can hold others.
 */
export const takesClicksAround = "takes-clicks-around";

export const clicksAroundStylesheet = asStylesheet({
  id: "ui/elements/clicks-around.css",
  css: `
.${takesClicksAround} {
  &::after {
    position: absolute;
    inset: 0;
    content: "";
  }

  &:focus-visible { outline: 0; box-shadow: none }
  &:focus-visible::after { outline: 2px solid var(--colorInfo); outline-offset: -2px }
}
`,
});
