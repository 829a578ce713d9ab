/*
 * Draws a turning ring that is announced as loading; callers can override the role, label and
 * size, while their classes are added to its own.
 */
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Div } from "#ui/elements/elements.ts";

/** Shows that something is on its way: `<Spinner $size="xl" />` */
export const Spinner = ({ $className, ...props }: ComponentProps<typeof Div>) => (
  <Div
    role="progressbar"
    aria-label="Loading"
    $size="m"
    {...props}
    $className={["Spinner", $className]}
  />
);

/**
 * The darker top border makes the turning visible. Standing outside a layer, these rules win over
 * layered ones.
 */
export const spinnerStylesheet = asStylesheet({
  id: "ui/components/indicators/spinner.css",
  css: `
.Spinner {
  display: inline-block;
  flex: none;
  border: 2px solid color-mix(in srgb, currentcolor 25%, transparent);
  border-top-color: currentcolor;
  border-radius: 50%;
  vertical-align: middle;
  animation: spinner 0.8s linear infinite;
}

@keyframes spinner {
  to { transform: rotate(1turn); }
}
`,
});
