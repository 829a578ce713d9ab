/*
 * Two icon buttons, of which the second also shows a state. Both spread the caller's props after
 * their own styles, so a caller can replace those, while the icon stays the only child.
 */
import type { ComponentProps, ComponentType } from "react";
import { Button } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

type ToolbarButtonProps = ComponentProps<typeof Button> & {
  readonly Icon: ComponentType<{ readonly $size: TShirtSize }>;
};

export const ToolbarButton = ({ Icon, ...props }: ToolbarButtonProps) => (
  <Button
    $outline={{ focusVisible: { width: "xs", color: "primary" } }}
    $color={{ hover: "textHighlight" }}
    {...props}
  >
    <Icon $size="l" />
  </Button>
);

/** Something that is on or off. */
export const ToolbarToggleButton = ({
  active,
  Icon,
  iconSize = "l",
  ...props
}: ToolbarButtonProps & {
  /**
   * Sets aria-pressed as well as the colours. When off, the border is transparent and not absent,
   * so the button keeps its size.
   */
  readonly active: boolean;
  readonly iconSize?: TShirtSize | undefined;
}) => (
  <Button
    aria-pressed={active}
    $color={{ hover: "textHighlight", ...(active && { normal: "textHighlight" }) }}
    $border={{ radius: "s", width: "xxs", color: active ? "grey30" : "transparent" }}
    $padding="3xs"
    {...(active && { $backgroundColor: "backgroundSecondary" })}
    {...props}
  >
    <Icon $size={iconSize} />
  </Button>
);
