import { Children, type ReactNode, useEffect, useId, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isFunction, isString } from "#core/utilities/values/guards.ts";
import {
  type DropDownMenuSpec,
  dropDownMenu,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { Div } from "#ui/elements/elements.ts";
import { Menu, type MenuProps, ToolbarContext } from "./menu.tsx";
import { MenuItem } from "./menu-item.tsx";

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

/** Offers actions on a right click, too: `rowDropDownMenu={(release) => menuOfActions(<Actions release={release} />)}` */
export const menuOfActions = (actions: ReactNode): DropDownMenuSpec =>
  dropDownMenu(menuActionsKind, { openOn: "right-click", data: { rows: actions } });

type MenuActionsProps = Partial<MenuProps> & {
  /** Shows the actions as a row of icons, in place of a menu behind one. */
  readonly toolbar?: boolean | undefined;
  /** The name of a material icon, or the props of an icon. */
  readonly triggerIcon?: string | IconProps | undefined;
  /** Of an icon that is given by its name. */
  readonly tooltip?: IconProps["$tooltip"];
  /** Whether a click on an action closes the menu. Unless given, it does. */
  readonly autoCloseOnSelect?: boolean | undefined;
  /** Adds "Edit". */
  readonly updateAction?: (() => unknown) | undefined;
  /** Adds "Delete", which the user has to confirm. */
  readonly removeAction?: (() => unknown) | undefined;
  readonly removeConfirmationMessage?: ReactNode | (() => ReactNode);
  readonly onOpen?: (() => void) | undefined;
  readonly "data-testid"?: string | undefined;
};

/**
 * The actions for the object of a row or panel:
 *
 *     <MenuActions toolbar removeAction={() => remove(release)}>
 *       <MenuItem icon="refresh" onClick={() => upgrade(release)}>Upgrade</MenuItem>
 *     </MenuActions>
 */
export const MenuActions = ({
  id,
  toolbar = false,
  triggerIcon = "more_vert",
  tooltip,
  autoCloseOnSelect = !toolbar,
  updateAction,
  removeAction,
  removeConfirmationMessage = "Remove item?",
  onOpen,
  className,
  children,
  ...props
}: MenuActionsProps) => {
  const openConfirmDialog = useInject(openConfirmDialogInjectable);
  const ownId = useId();
  const triggerId = id ?? ownId;
  const testId = props["data-testid"];
  const [isOpened, setIsOpened] = useState(false);
  const isOpen = toolbar || isOpened;
  const toggle = toolbar ? noop : () => setIsOpened(!isOpened);

  useEffect(() => {
    if (isOpen) {
      onOpen?.();
    }
  }, [isOpen, onOpen]);

  const remove = () =>
    openConfirmDialog({
      labelOk: "Remove",
      className: "warning",
      message: () => (
        <Div>
          {isFunction(removeConfirmationMessage)
            ? removeConfirmationMessage()
            : removeConfirmationMessage}
        </Div>
      ),
      ok: removeAction,
    });

  return (
    // Clicks are not meant for the row or panel around it.
    // biome-ignore lint/a11y: it is nothing to click itself
    <div onClick={(event) => event.stopPropagation()}>
      {!toolbar && (
        <Icon
          small
          aria-label="More"
          aria-haspopup="menu"
          aria-expanded={isOpen}
          {...(isString(triggerIcon) ? { material: triggerIcon, $tooltip: tooltip } : triggerIcon)}
          {...(isOpen && { $tooltip: undefined })}
          id={triggerId}
          active={isOpen}
          data-testid={testId && `icon-for-${testId}`}
          onClick={noop}
        />
      )}
      <Menu
        htmlFor={triggerId}
        isOpen={isOpen}
        open={toggle}
        close={toggle}
        className={cssNames("MenuActions", "flex", { toolbar, gaps: toolbar }, className)}
        animated={!toolbar}
        usePortal={!toolbar}
        closeOnScroll={!toolbar}
        closeOnClickOutside={!toolbar}
        closeOnClickItem={autoCloseOnSelect}
        {...props}
      >
        <ToolbarContext value={toolbar}>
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
        </ToolbarContext>
      </Menu>
    </div>
  );
};
