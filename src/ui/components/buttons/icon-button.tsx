import type { ComponentProps } from "react";
import type { NamedIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

/** A square of a bar, whose label is its tooltip: `<IconButton Icon={AddIcon} label="New tab" $onClick={open} />` */
export const IconButton = ({
  Icon,
  iconSize = "l",
  label,
  ...props
}: ComponentProps<typeof Button> & {
  readonly Icon: NamedIcon;
  readonly iconSize?: TShirtSize;
  readonly label: string;
}) => (
  <Button
    $size="xl"
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $interactive
    $tooltip={label}
    aria-label={label}
    {...props}
  >
    <Icon $size={iconSize} />
  </Button>
);
