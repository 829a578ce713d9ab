import { Children, type ComponentProps, createContext, type ReactNode, use, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  type DropDownMenuSpec,
  dropDownMenu,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import {
  DropDownMenuAction,
  DropDownMenuSeparator,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";
import type { NamedIcon } from "#ui/components/icons/named-icons.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { Div } from "#ui/elements/elements.ts";
import { MenuContext } from "./menu.tsx";

const menuActionsKind = getDropDownMenuKind<{ readonly rows: ReactNode }>()("menu-actions");

/** A menu's rows are contributed, also those that the menu's own view writes into it. */
export const menuActionsRows = getDropDownMenuItemsInjectableBunch({
  id: "menu-actions-rows",
  kind: menuActionsKind,
  instantiate:
    () =>
    ({ rows }) =>
      Children.toArray(rows).map((row, index) => ({
        id: String(index),
        orderNumber: index,
        Component: () => row,
      })),
});

const ToolbarContext = createContext(false);

const getNamedIcon =
  (image: Pick<IconProps, "material" | "svg">): NamedIcon =>
  (props) => <Icon {...props} {...image} />;

type MenuItemProps = Omit<
  ComponentProps<typeof DropDownMenuAction>,
  "$enabled" | "$onClick" | "Icon" | "onClick" | "trailing"
> & {
  /** The name of a material icon, or which image it is. */
  readonly icon?: string | Pick<IconProps, "material" | "svg"> | undefined;
  readonly onClick?: (() => unknown) | undefined;
  /** A page that the item opens in the system's browser. */
  readonly href?: string | undefined;
  readonly disabled?: boolean | undefined;
  /** Shows that what the item stands for is on. */
  readonly active?: boolean | undefined;
  /** A line between items, in place of one. */
  readonly spacer?: boolean | undefined;
  readonly "data-testid"?: string | undefined;
};

const MenuAction = ({
  icon,
  onClick = noop,
  disabled,
  active = false,
  children,
  ...props
}: Omit<MenuItemProps, "href" | "spacer">) => {
  const { material, svg } = isString(icon) ? { material: icon } : (icon ?? {});
  const ItemIcon = useMemo(
    () => (material || svg ? getNamedIcon({ material, svg }) : undefined),
    [material, svg],
  );
  const menu = use(MenuContext);

  const pick = () => {
    const picked = onClick();

    if (menu?.closeOnClickItem) {
      menu.close();
    }

    return picked;
  };

  return use(ToolbarContext) && ItemIcon ? (
    <ItemIcon
      $size="l"
      aria-label={isString(children) ? children : undefined}
      $tooltip={isString(children) ? children : undefined}
      active={active}
      $disabled={disabled}
      $onClick={onClick}
      data-testid={props["data-testid"]}
    />
  ) : (
    <DropDownMenuAction
      Icon={ItemIcon}
      $disabled={disabled}
      $onClick={pick}
      {...(active && {
        "aria-current": true,
        $color: "textHighlight",
        $backgroundColor: "optionHover",
      })}
      {...props}
    >
      {children}
    </DropDownMenuAction>
  );
};

const MenuLink = ({ href, onClick, ...props }: MenuItemProps & { readonly href: string }) => {
  const openLinkInBrowser = useInject(openLinkInBrowserInjectionToken);

  return (
    <MenuAction
      {...props}
      onClick={() => {
        onClick?.();

        return openLinkInBrowser(href);
      }}
    />
  );
};

/** A row of a `MenuActions` or `Menu`, or an icon where that is a toolbar. */
export const MenuItem = ({ href, spacer, ...props }: MenuItemProps) => {
  if (spacer) {
    return use(ToolbarContext) ? null : <DropDownMenuSeparator />;
  }

  return href ? <MenuLink href={href} {...props} /> : <MenuAction {...props} />;
};

/** Offers actions on a right click, too: `rowDropDownMenu={(release) => menuOfActions(<Actions release={release} />)}` */
export const menuOfActions = (actions: ReactNode): DropDownMenuSpec =>
  dropDownMenu(menuActionsKind, { openOn: "right-click", data: { rows: actions } });

type MenuActionsProps = Omit<ComponentProps<typeof Div>, "onClick"> & {
  /** Shows the actions as a row of icons, in place of a menu behind one. */
  readonly toolbar?: boolean | undefined;
  readonly triggerIcon?: IconProps | undefined;
  /** Adds "Edit". */
  readonly updateAction?: (() => unknown) | undefined;
  /** Adds "Delete", which the user has to confirm. */
  readonly removeAction?: (() => unknown) | undefined;
  readonly removeConfirmationMessage?: ReactNode | (() => ReactNode);
};

/**
 * The actions for the object of a row or panel:
 *
 *     <MenuActions toolbar removeAction={() => remove(release)}>
 *       <MenuItem icon="refresh" onClick={() => upgrade(release)}>Upgrade</MenuItem>
 *     </MenuActions>
 */
export const MenuActions = ({
  toolbar = false,
  triggerIcon,
  updateAction,
  removeAction,
  removeConfirmationMessage = "Remove item?",
  children,
  ...props
}: MenuActionsProps) => {
  const openConfirmDialog = useInject(openConfirmDialogInjectable);
  const remove = () =>
    openConfirmDialog({
      labelOk: "Remove",
      className: "warning",
      message: () =>
        typeof removeConfirmationMessage === "function"
          ? removeConfirmationMessage()
          : removeConfirmationMessage,
      ok: removeAction,
    });

  const rows = (
    <>
      {children}
      {updateAction && (
        <MenuItem icon="edit" onClick={updateAction}>
          Edit
        </MenuItem>
      )}
      {removeAction && (
        <MenuItem icon="delete" onClick={remove} data-testid="menu-action-remove">
          Delete
        </MenuItem>
      )}
    </>
  );

  return (
    // Clicks are not meant for the row or panel around it.
    <Div
      $flex={{ verticalAlign: "center", gap: "xs" }}
      onClick={(event) => event.stopPropagation()}
      {...props}
    >
      {toolbar ? (
        <ToolbarContext value>{rows}</ToolbarContext>
      ) : (
        <Icon
          small
          interactive
          material="more_vert"
          aria-label="More"
          {...triggerIcon}
          $dropDownMenu={dropDownMenu(menuActionsKind, { data: { rows: rows.props.children } })}
        />
      )}
    </Div>
  );
};
