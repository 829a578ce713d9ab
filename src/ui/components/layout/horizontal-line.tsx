/*
 * Draws a separator whose size is looked up in a table of margins: "sm" gives "m" above and below,
 * and the default "xl" gives "5xl".
 */
import { Div } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

const margins: Readonly<Record<string, TShirtSize>> = {
  xxs: "xxs",
  xs: "xs",
  sm: "m",
  md: "xl",
  lg: "3xl",
  xl: "5xl",
};

/** Sets apart what is above it from what is below. */
export const HorizontalLine = ({
  size = "xl",
}: {
  readonly size?: "xxs" | "xs" | "sm" | "md" | "lg" | "xl" | undefined;
}) => (
  <Div
    role="separator"
    $margin={{ vertical: margins[size] }}
    $border={{ top: { width: "xxs", color: "grey60" } }}
  />
);
