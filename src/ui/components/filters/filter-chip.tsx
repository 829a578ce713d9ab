import type { ComponentProps } from "react";
import { Button } from "#ui/elements/elements.ts";

/** Narrows a list to one kind of items while it is lit. */
export const FilterChip = ({
  active = false,
  ...props
}: ComponentProps<typeof Button> & { readonly active?: boolean | undefined }) => (
  <Button
    aria-pressed={active}
    $flex={{ verticalAlign: "center", gap: "xxs" }}
    $flexChild="fixed"
    $height="xl"
    $padding={{ horizontal: "s" }}
    $border={{ width: "xxs", radius: "full", color: active ? "primary" : "grey30" }}
    $backgroundColor={active ? "backgroundSecondary" : { hover: "optionHover" }}
    $color={active ? "textHighlight" : { hover: "textHighlight" }}
    $font={{ size: "xs", noWrap: true }}
    {...props}
  />
);
