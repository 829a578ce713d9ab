import type { ComponentProps } from "react";
import { Input } from "#ui/elements/elements.ts";

/** An input element that looks like the others of the application, and stands well beside buttons. */
export const TextInput = (props: ComponentProps<typeof Input>) => (
  <Input
    type="text"
    $width="full"
    $height="4xl"
    $padding={{ horizontal: "s" }}
    $backgroundColor="grey100"
    $border={{ width: "xxs", radius: "m", color: { normal: "grey30", hover: "grey25" } }}
    $color="textHighlight"
    $font={{ size: "s" }}
    {...props}
  />
);
