import type { ComponentProps, ComponentType, ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  closeAllDropDownMenusInjectionToken,
  type DropDownMenuSpec,
} from "#ui/components/drop-down-menu/contracts.ts";
import { ChevronRightIcon } from "#ui/components/icons/named-icons.tsx";
import { ClickableLi, Li, Span } from "#ui/elements/elements.ts";
import { useFocusableItem } from "#ui/elements/focus/focusable-contexts.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

type RowProps = ComponentProps<typeof ClickableLi> & {
  readonly Icon?: ComponentType<{ readonly $size?: TShirtSize }> | undefined;
  /** Stands at the far end. */
  readonly trailing?: ReactNode;
};

/** The look of the rows of all menus. */
export const menuRowLook = {
  role: "menuitem",
  $flex: { verticalAlign: "center", gap: "xs" },
  $height: "3xl",
  $flexChild: "fixed",
  $style: { maxWidth: "min(480px, 100vw)" },
  $padding: { horizontal: "s" },
  $font: { size: "s", noWrap: true },
  $color: { normal: "textDefault", hover: "textHighlight", focus: "textHighlight" },
  $backgroundColor: { hover: "optionHover", focus: "optionHover" },
} as const satisfies ComponentProps<typeof ClickableLi>;

/** A row of a menu. It may also explain something, with `$enabled={false}` and a `$tooltip`. */
export const DropDownMenuItemRow = ({
  Icon,
  trailing,
  $className,
  children,
  ...props
}: RowProps) => (
  <ClickableLi
    {...menuRowLook}
    {...props}
    $className={["DropDownMenuItemRow", { withIcon: Icon }, $className]}
    $focusable={useFocusableItem()}
  >
    {Icon && <Icon $size="m" />}
    <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
      {children}
    </Span>
    {trailing}
  </ClickableLi>
);

/** A row that does something. All menus close first, as they would lie over a dialog that it opens. */
export const DropDownMenuAction = ({ $onClick, ...props }: RowProps) => {
  const closeAllMenus = useInject(closeAllDropDownMenusInjectionToken);

  return (
    <DropDownMenuItemRow
      {...props}
      $onClick={
        $onClick &&
        ((details) => {
          closeAllMenus();

          return $onClick(details);
        })
      }
    />
  );
};

/** A row with a menu of its own, which opens beside it. */
export const DropDownMenuSubMenu = ({
  menu,
  ...props
}: RowProps & {
  /** `dropDownMenu(someKind, { data })` */
  readonly menu: DropDownMenuSpec;
}) => (
  <DropDownMenuItemRow
    trailing={<ChevronRightIcon $size="m" />}
    {...props}
    $anchor
    $dropDownMenu={{ position: "right span-bottom", ...menu, openOn: "hover" }}
  />
);

/** A line between groups of rows. Its order number decides what it separates. */
export const DropDownMenuSeparator = () => (
  <Li role="separator" $height="4xs" $margin={{ vertical: "xxs" }} $backgroundColor="grey60" />
);
