import type { ComponentProps } from "react";
import { Input } from "#ui/elements/elements.ts";

/** An input element that looks like the others of the application, and stands well beside buttons. */
export const TextInput = (props: ComponentProps<typeof Input>) => (
  <Input
    type="text"
    $width="full"
    $height="3xl"
    $padding={{ horizontal: "xs" }}
    $backgroundColor="backgroundPrimary"
    $border={{ width: "xxs", radius: "m", color: { normal: "grey25", hover: "grey20" } }}
    $color="textHighlight"
    $font={{ size: "s" }}
    {...props}
  />
);
