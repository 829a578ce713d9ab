import {
  Children,
  Component,
  type ComponentProps,
  type ContextType,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  use,
  useId,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { closeAllDropDownMenusInjectionToken } from "#ui/components/drop-down-menu/contracts.ts";
import { menuRowLook } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";
import { A, ClickableLi, Li } from "#ui/elements/elements.ts";
import { useFocusableItem } from "#ui/elements/focus/focusable-contexts.ts";
import { MenuContext, ToolbarContext } from "./menu.tsx";

type ElementProps = Omit<
  ComponentProps<typeof ClickableLi>,
  "$onClick" | "disabled" | "onClick" | "ref"
>;

export type MenuItemProps = ElementProps & {
  /** The name of a material icon, or the props of an icon. */
  readonly icon?: string | IconProps | undefined;
  /** The menu stays open when it prevents what the click does otherwise. */
  readonly onClick?: ((event: MouseEvent<HTMLElement>) => unknown) | undefined;
  /** A page that the item opens in the system's browser. */
  readonly href?: string | undefined;
  readonly disabled?: boolean | undefined;
  /** Shows that what the item stands for is on. */
  readonly active?: boolean | undefined;
  /** A line between items, in place of one. */
  readonly spacer?: boolean | undefined;
  readonly children?: ReactNode;
};

type RowProps = ElementProps &
  Pick<MenuItemProps, "icon" | "href"> & {
    readonly element: RefObject<HTMLLIElement | null>;
    readonly onClick: (event: MouseEvent<HTMLElement>) => void;
  };

/** Stands in a menu of any kind, as those that open on a right click have the same items. */
const Row = ({ element, icon, href, onClick, children, ...props }: RowProps) => {
  const closeAllDropDownMenus = useInject(closeAllDropDownMenusInjectionToken);
  const contributed = useFocusableItem();
  // One contribution may bring several rows, among which the arrow keys lead.
  const id = useId();
  const focusable = contributed && { ...contributed, item: id };
  const isOnlyIcon = use(ToolbarContext) && icon !== undefined;
  const parts = Children.toArray(children);
  const name = isOnlyIcon ? parts.filter(isString).join("") : undefined;
  const Element = (href ? A : ClickableLi) as typeof ClickableLi;

  return (
    <Element
      {...(isOnlyIcon
        ? { role: "menuitem", $tooltip: parts.every(isString) && name }
        : menuRowLook)}
      aria-label={name}
      {...props}
      {...(href ? { href, target: "_blank", rel: "noreferrer" } : { $onClick: noop })}
      $ref={element}
      $focusable={focusable}
      onKeyDown={(event) => {
        // An item of a menu inside acts by itself.
        if (event.target === event.currentTarget) {
          onTrigger(event, () => element.current?.click());
        }
      }}
      onClick={(event) => {
        // They would lie over a dialog that the item opens.
        closeAllDropDownMenus();
        onClick(event);
      }}
    >
      {icon && (
        <Icon small interactive={isOnlyIcon} {...(isString(icon) ? { material: icon } : icon)} />
      )}
      {isOnlyIcon ? parts.filter((part) => !isString(part)) : children}
    </Element>
  );
};

/** A row of a `Menu` or `MenuActions`, or an icon where that is a toolbar. */
export class MenuItem extends Component<MenuItemProps> {
  static override readonly contextType = MenuContext;
  declare readonly context: ContextType<typeof MenuContext>;
  readonly #element: RefObject<HTMLLIElement | null> = { current: null };

  get element(): HTMLElement | null {
    return this.#element.current;
  }

  get isFocusable(): boolean {
    return !this.props.disabled && !this.props.spacer;
  }

  get isLink(): boolean {
    return Boolean(this.props.href);
  }

  override componentDidMount(): void {
    this.context?.items.add(this);
  }

  override componentWillUnmount(): void {
    this.context?.items.delete(this);
  }

  readonly onClick = (event: MouseEvent<HTMLElement>): void => {
    if (this.isFocusable) {
      this.props.onClick?.(event);

      if (this.context?.props.closeOnClickItem && !event.defaultPrevented) {
        this.context.close();
      }
    }
  };

  override render(): ReactNode {
    const { spacer, disabled = false, active = false, $className, ...props } = this.props;

    return spacer ? (
      <Li role="separator" $className={["MenuItem", "spacer", $className]} />
    ) : (
      <Row
        tabIndex={this.isFocusable ? 0 : -1}
        {...(active && { "aria-current": true, $color: "textHighlight" })}
        {...props}
        $disabled={disabled}
        $className={["MenuItem", { disabled, active }, $className]}
        element={this.#element}
        onClick={this.onClick}
      />
    );
  }
}
