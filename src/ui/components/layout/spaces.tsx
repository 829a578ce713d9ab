import type { ComponentProps } from "react";
import { Div } from "#ui/elements/elements.ts";
import { type TShirtSize, tShirtSizeInPixels } from "#ui/elements/scale.ts";

type DivProps = ComponentProps<typeof Div>;

/** An empty space between two elements. */
export const Gutter = ({
  size = "m",
  $style,
  ...props
}: DivProps & { readonly size?: TShirtSize | undefined }) => (
  <Div
    aria-hidden
    $flexChild="fixed"
    $style={{ flexBasis: tShirtSizeInPixels(size), ...$style }}
    {...props}
  />
);

/** A bar that lays out what it holds in a row. */
export const MunichBar = (props: DivProps) => (
  <Div
    $flex={{ verticalAlign: "center", gap: "xs", wrap: true }}
    $flexChild="fixed"
    $padding={{ vertical: "xxs", horizontal: "s" }}
    $backgroundColor="backgroundPrimary"
    {...props}
  />
);
