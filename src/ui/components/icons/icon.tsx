import type { ComponentProps, MouseEvent } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { getElementComponent } from "#ui/elements/element-component.tsx";
import {
  besidePlugins,
  clickablePlugins,
  commonPlugins,
  pointerAndFocusPlugins,
} from "#ui/elements/plugins.ts";
import { type TShirtSize, tShirtSizeInPixels } from "#ui/elements/scale.ts";
import { type ImageName, images } from "./images.ts";

const ClickableSpan = getElementComponent("span", [
  ...clickablePlugins,
  ...commonPlugins,
  ...besidePlugins,
  ...pointerAndFocusPlugins,
]);

type ElementProps = Omit<ComponentProps<typeof ClickableSpan>, "children" | "onClick">;

export type IconProps = ElementProps & {
  /** The name of one of our own images, drawn in the icon's colour unless it has its own. */
  readonly svg?: ImageName | (string & {}) | undefined;
  /** The name of a Material icon: "edit". */
  readonly material?: string | undefined;
  /** In pixels: 20 unless given. `$size` takes the sizes of the design scale. */
  readonly size?: number | undefined;
  /** 16 pixels. */
  readonly smallest?: boolean | undefined;
  /** 18 pixels. */
  readonly small?: boolean | undefined;
  /** 32 pixels. */
  readonly big?: boolean | undefined;
  /** Looks like something that can be clicked. Icons with a click handler do so by themselves. */
  readonly interactive?: boolean | undefined;
  /** Shows that what the icon stands for is on. */
  readonly active?: boolean | undefined;
  readonly onClick?: ((event: MouseEvent<HTMLElement>) => unknown) | undefined;
};

/** An image, or a Material icon: `<Icon material="edit" small $tooltip="Edit" onClick={edit} />` */
export const Icon = ({
  svg,
  material,
  size,
  smallest,
  small,
  big,
  interactive,
  active,
  onClick,
  className,
  $size,
  ...props
}: IconProps) => {
  const isClickable = Boolean(onClick || props.$onClick);
  const isImage = !isClickable && !props.$dropDownMenu && !props.$popover;
  const label = props.title ?? getTooltipText(props.$tooltip);
  const image = svg && svg in images ? images[svg as ImageName] : undefined;
  const pixels = size ?? getSize($size) ?? (smallest ? 16 : small ? 18 : big ? 32 : undefined);

  return (
    <ClickableSpan
      $interactive={(interactive || isClickable || active) && { active: active ?? false }}
      {...(onClick && {
        // The click that a key makes is then the only one, and those around the icon leave it alone.
        $onClick: noop,
        onClick,
        onKeyDown: onTrigger(({ currentTarget }) => (currentTarget as HTMLElement).click()),
      })}
      {...(label && { "aria-label": label, ...(isImage && { role: "img" }) })}
      {...props}
      {...(typeof $size === "string" && !getSize($size) && { $size })}
      className={cssNames("Icon", className)}
      data-material={material}
      data-svg={svg}
      style={{
        ...(pixels && ({ "--icon-size": `${pixels}px` } as object)),
        ...props.style,
      }}
      {...(image && { dangerouslySetInnerHTML: { __html: image } })}
    />
  );
};

const getTooltipText = (tooltip: IconProps["$tooltip"]) =>
  isString(tooltip) ? tooltip : (tooltip || undefined)?.contentText;

const getSize = ($size: IconProps["$size"]) =>
  typeof $size === "string" && !["full", "stretch"].includes($size) && !$size.endsWith("%")
    ? tShirtSizeInPixels($size as TShirtSize)
    : undefined;

export const iconStylesheet = asStylesheet({
  id: "ui/components/icons/icon.css",
  css: `
@layer components {
  .Icon {
    display: inline-flex;
    flex: none;
    align-items: center;
    justify-content: center;
    width: var(--icon-size, 20px);
    height: var(--icon-size, 20px);
    vertical-align: middle;

    /* Not part of the text, so that nobody hears, finds or copies the names of icons. */
    &[data-material]::before {
      content: attr(data-material) / "";
      font: normal 400 var(--icon-size, 20px) / 1 "Material Icons";
      letter-spacing: normal;
      text-transform: none;
      white-space: nowrap;
      font-feature-settings: "liga";
      /* Without the font it is a word, which would lie over what is beside it. */
      overflow: hidden;
    }

    > svg {
      width: 100%;
      height: 100%;
      fill: currentcolor;
    }

    /* Its own black can't be seen in a dark theme. */
    &[data-svg="spinner-bars"] rect { fill: currentcolor; }

    &.spinning { animation: icon-spinning 1s linear infinite; }
  }
}

@keyframes icon-spinning {
  to { transform: rotate(1turn); }
}
`,
});
