import type { ComponentProps } from "react";
import { hashText } from "#core/utilities/texts/hash.ts";
import { computeDefaultShortName } from "#core/utilities/texts/short-name.ts";
import { ClickableDiv } from "#ui/elements/elements.ts";

export type AvatarProps = Omit<ComponentProps<typeof ClickableDiv>, "title"> & {
  /** Whom or what it stands for. Without an image and children, its initials show. */
  readonly title?: string | undefined;
  readonly variant?: "rounded" | "circle" | undefined;
  /** The address of an image. */
  readonly src?: string | undefined;
  readonly imgProps?: ComponentProps<"img"> | undefined;
  readonly background?: string | undefined;
  /** As `background`, where there is no image. */
  readonly color?: string | undefined;
  /** Gives the same colour for the same text. */
  readonly colorHash?: string | undefined;
  readonly disabled?: boolean | undefined;
};

const getColorFor = (text: string) => `hsl(${hashText(text) % 360} 45% 35%)`;

/** A tile for a person or a cluster: `<Avatar title="dev team" colorHash={team.id} />` */
export const Avatar = ({
  title = "",
  variant = "rounded",
  src,
  imgProps,
  background,
  color,
  colorHash = "",
  disabled,
  children,
  $style,
  ...props
}: AvatarProps) => (
  <ClickableDiv
    $size="5xl"
    $flexChild="fixed"
    $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
    $border={{ radius: variant === "circle" ? "50" : "m", width: "zero" }}
    $overflow="hidden"
    $color="white"
    $textSelectable={false}
    $faded={disabled}
    $grayscale={disabled}
    {...props}
    $style={{
      background: background ?? (src ? "transparent" : (color ?? getColorFor(colorHash))),
      textTransform: "uppercase",
      ...$style,
    }}
  >
    {src ? (
      <img
        alt={title}
        {...imgProps}
        src={src}
        style={{ width: "100%", height: "100%", objectFit: "cover" }}
      />
    ) : (
      (children ?? computeDefaultShortName(title))
    )}
  </ClickableDiv>
);
