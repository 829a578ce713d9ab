import type { ComponentProps } from "react";
import { Div } from "#ui/elements/elements.ts";

/** A text in a frame, which the user should see before going on. */
export const Notice = (props: ComponentProps<typeof Div>) => (
  <Div
    $padding={{ vertical: "xs", horizontal: "s" }}
    $border={{ width: "xxs", color: "borderPrimary", radius: "m" }}
    $backgroundColor="backgroundPrimary"
    $color="textDefault"
    $font={{ forceWrap: true, lineHeight: "normal" }}
    {...props}
  />
);

/** Takes the place of content that isn't there, and tells why. */
export const InfoPanel = ({
  noWrap,
  ...props
}: ComponentProps<typeof Div> & { readonly noWrap?: boolean | undefined }) => (
  <Div
    $flex={{ direction: "vertical", verticalAlign: "center", horizontalAlign: "center", gap: "xs" }}
    $height="full"
    $padding="xl"
    $color="textDefault"
    $textAlign="center"
    $font={noWrap ? { noWrap } : { forceWrap: true }}
    {...props}
  />
);
