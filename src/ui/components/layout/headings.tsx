/*
 * Provides headings of three levels, as H1, H2 and H3 with matching sizes. Props are spread last,
 * so a $font from the caller replaces the whole default, boldness included.
 */
import type { ComponentProps } from "react";
import { H1, H2, H3 } from "#ui/elements/elements.ts";

type HeadingProps = ComponentProps<typeof H2>;

/** The title of a section. */
export const Heading = Object.assign(
  (props: HeadingProps) => (
    <H2 $font={{ size: "m", bold: "600" }} $color="textHighlight" {...props} />
  ),
  {
    Page: (props: HeadingProps) => (
      <H1 $font={{ size: "xl", bold: "600" }} $color="textHighlight" {...props} />
    ),
    Subsection: (props: HeadingProps) => (
      <H3 $font={{ size: "s", bold: "600" }} $color="textHighlight" {...props} />
    ),
  },
);
