import { Children, type ComponentProps, createContext, type ReactNode, use, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type DropDownMenuSpec,
  dropDownMenu,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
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

type MenuItemProps = {
  /** The name of a material icon. */
  readonly icon: string;
  readonly onClick: () => unknown;
  readonly disabled?: boolean | undefined;
  readonly children: string;
  readonly "data-testid"?: string | undefined;
};

/** A row of a `MenuActions` or `Menu`, or an icon where that is a toolbar. */
export const MenuItem = ({ icon, onClick, disabled, children, ...props }: MenuItemProps) => {
  const ItemIcon = useMemo(() => getMaterialIcon(icon), [icon]);
  const menu = use(MenuContext);

  const pick = () => {
    const picked = onClick();

    if (menu?.closeOnClickItem) {
      menu.close();
    }

    return picked;
  };

  return use(ToolbarContext) ? (
    <ItemIcon
      $size="l"
      aria-label={children}
      $tooltip={children}
      $disabled={disabled}
      $onClick={onClick}
      {...props}
    />
  ) : (
    <DropDownMenuAction Icon={ItemIcon} $disabled={disabled} $onClick={pick} {...props}>
      {children}
    </DropDownMenuAction>
  );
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
