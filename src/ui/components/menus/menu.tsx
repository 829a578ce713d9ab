import {
  Component,
  type ComponentProps,
  type ContextType,
  createContext,
  createRef,
  type KeyboardEvent as ReactKeyboardEvent,
  type ReactNode,
} from "react";
import { createPortal } from "react-dom";
import { inDocumentOrder } from "#core/utilities/page/document-order.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getTabStops, keepTabInside } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { leaveTypingOut } from "#desktop/page/dialogs/leave-typing-out.ts";
import { Ul } from "#ui/elements/elements.ts";

type Position = Partial<Record<"top" | "bottom" | "left" | "right", boolean>>;

export type MenuProps = Omit<ComponentProps<"ul">, "ref"> & {
  /** The open state is its owner's, whom it asks to change it. */
  readonly isOpen?: boolean | undefined;
  readonly open: () => void;
  readonly close: () => void;
  /** The id of the element that opens it. */
  readonly htmlFor?: string | undefined;
  readonly toggleEvent?: string | undefined;
  /** Beside the parent, unless it is in a portal. */
  readonly position?: Position | undefined;
  /** Whether it stands at the end of the page, or in which element. */
  readonly usePortal?: boolean | HTMLElement | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly closeOnClickItem?: boolean | undefined;
  readonly closeOnClickOutside?: boolean | undefined;
  readonly closeOnScroll?: boolean | undefined;
  /** Without it, a closed menu is drawn as well. */
  readonly animated?: boolean | undefined;
  readonly children?: ReactNode;
};

/** Where a menu in a portal is drawn. */
type Place = {
  readonly position: Position;
  readonly menuStyle: { readonly top: string; readonly left: string };
};

/** Whether the items of a menu are only icons, in a row. */
export const ToolbarContext = createContext(false);

/** What a menu knows of its items, which tell it when they come and go. */
type Item = { readonly element: HTMLElement | null; readonly isFocusable: boolean };

/** In pixels, between a menu and what has opened it. */
const gap = 8;

const notPlacedYet = { top: "-1000px", left: "-1000px" };

/** The menu around an item. */
export const MenuContext = createContext<Menu | undefined>(undefined);

/** A menu as extensions of older versions write it. New ones take `dropDownMenu`. */
export class Menu extends Component<MenuProps, { readonly place?: Place }> {
  static override readonly contextType = MenuContext;
  declare readonly context: ContextType<typeof MenuContext>;

  static readonly defaultProps = {
    isOpen: false,
    toggleEvent: "click",
    position: { right: true, bottom: true },
    usePortal: false,
    autoFocus: false,
    closeOnClickItem: true,
    closeOnClickOutside: true,
    closeOnScroll: false,
    animated: true,
  };

  override readonly state: { readonly place?: Place } = {};
  readonly items = new Set<Item>();
  readonly #list = createRef<HTMLUListElement>();
  #letTypingIn = noop;
  #opener: HTMLElement | null = null;
  /** Where the opener was as it opened the menu. In a list it may get another place at any time. */
  #openerBox: DOMRect | undefined;
  #stopListening = noop;

  get isOpen(): boolean {
    return Boolean(this.props.isOpen);
  }

  get isClosed(): boolean {
    return !this.isOpen;
  }

  get focusableItems(): readonly HTMLElement[] {
    return [...this.items]
      .flatMap(({ element, isFocusable }) => (element && isFocusable ? [element] : []))
      .sort(inDocumentOrder);
  }

  get focusedItem(): HTMLElement | undefined {
    return this.focusableItems.find((item) => item === document.activeElement);
  }

  override componentDidMount(): void {
    const parent = this.#list.current?.parentElement;

    if (parent && !this.props.usePortal && getComputedStyle(parent).position === "static") {
      parent.style.position = "relative";
    }

    this.#listen();
    this.#appear(false);
  }

  override componentDidUpdate({ isOpen: wasOpen, toggleEvent }: MenuProps): void {
    if (this.#findOpener() !== this.#opener || this.props.toggleEvent !== toggleEvent) {
      this.#stopListening();
      this.#listen();
    }

    this.#appear(Boolean(wasOpen));
  }

  override componentWillUnmount(): void {
    this.#stopListening();

    // A tab that is left hides its elements, but not what they have in a portal.
    if (this.props.usePortal && this.isOpen) {
      this.props.close();
    }
  }

  readonly open = (): void => {
    if (this.isClosed) {
      this.props.open();
    }
  };

  readonly close = (): void => {
    if (this.isOpen) {
      if (this.#list.current?.contains(document.activeElement)) {
        this.#opener?.focus();
      }

      this.props.close();
    }
  };

  readonly toggle = (): void => (this.isOpen ? this.close() : this.open());

  /** Places a menu in a portal beside its opener, where there is room. */
  readonly refreshPosition = (): void => {
    this.#openerBox = undefined;
    this.#place();
  };

  readonly focusNextItem = (reverse = false): void => {
    const items = this.focusableItems;
    const { focusedItem } = this;
    const next = focusedItem ? items.indexOf(focusedItem) + (reverse ? -1 : 1) : 0;
    items[next]?.focus();
  };

  readonly onKeyDown = (event: KeyboardEvent | ReactKeyboardEvent): void => {
    const { code } = event;

    if (this.isClosed) {
      return;
    }

    if (code === "Escape") {
      this.close();

      // One that is always there leaves the key to what is around it.
      if (this.context || !this.props.animated) {
        return;
      }
    } else if (code === "ArrowUp" || code === "ArrowDown") {
      this.focusNextItem(code === "ArrowUp");
    } else {
      if (code === "Tab" && this.props.usePortal) {
        this.#leadTab(event);
      }

      return;
    }

    event.preventDefault();
    event.stopPropagation();
  };

  readonly onWindowResize = (): void => {
    if (this.isOpen) {
      this.refreshPosition();
    }
  };

  readonly onClickOutside = ({ target }: Event): void => {
    const isOutside =
      target !== document.body &&
      ![this.#list.current, this.#opener].some((element) => element?.contains(target as Node));

    if (this.props.closeOnClickOutside && isOutside) {
      this.close();
    }
  };

  /** Shortcuts lead elsewhere without a click. */
  readonly onFocusOutside = (event: Event): void => {
    if (this.props.usePortal) {
      this.onClickOutside(event);
    }
  };

  readonly onScrollOutside = ({ target }: Event): void => {
    const { usePortal, closeOnScroll } = this.props;

    if (usePortal && closeOnScroll && !(target as Node).contains(this.#list.current)) {
      this.close();
    }
  };

  readonly onContextMenu = (): void => this.close();

  /** Clicks in a frame are told to nobody else. */
  readonly onBlur = (): void => {
    if (document.activeElement?.tagName === "IFRAME") {
      this.close();
    }
  };

  override render(): ReactNode {
    const {
      isOpen,
      open: _open,
      close: _close,
      htmlFor: _htmlFor,
      toggleEvent: _toggleEvent,
      position,
      usePortal,
      autoFocus: _autoFocus,
      closeOnClickItem: _closeOnClickItem,
      closeOnClickOutside: _closeOnClickOutside,
      closeOnScroll: _closeOnScroll,
      animated,
      className,
      style,
      ...props
    } = this.props;
    const { place } = this.state;

    const menu = (isOpen || !animated) && (
      <MenuContext value={this}>
        <Ul
          role="menu"
          {...props}
          ref={this.#list}
          className={cssNames("Menu", className, place?.position ?? position, {
            portal: Boolean(usePortal),
          })}
          style={{ ...style, ...(usePortal && (place?.menuStyle ?? notPlacedYet)) }}
          onKeyDown={this.onKeyDown}
        />
      </MenuContext>
    );

    return usePortal ? createPortal(menu, usePortal === true ? document.body : usePortal) : menu;
  }

  #findOpener(): HTMLElement | null {
    return this.props.htmlFor === undefined ? null : document.getElementById(this.props.htmlFor);
  }

  #listen(): void {
    const listening = new AbortController();
    const { signal } = listening;
    const captured = { signal, capture: true };
    this.#stopListening = () => listening.abort();
    this.#opener = this.#findOpener();
    this.#opener?.addEventListener(this.props.toggleEvent ?? "click", this.toggle, { signal });
    this.#opener?.addEventListener("keydown", this.onKeyDown, { signal });
    window.addEventListener("resize", this.onWindowResize, { signal });
    window.addEventListener("click", this.onClickOutside, captured);
    window.addEventListener("focusin", this.onFocusOutside, captured);
    window.addEventListener("scroll", this.onScrollOutside, captured);
    window.addEventListener("contextmenu", this.onContextMenu, captured);
    window.addEventListener("blur", this.onBlur, captured);
  }

  /** Its place in the page is not beside the opener, so that Tab would pass it by. */
  #leadTab(event: KeyboardEvent | ReactKeyboardEvent): void {
    const list = this.#list.current;

    if (list?.contains(event.target as Node)) {
      keepTabInside(list, event);
    } else if (list) {
      event.preventDefault();
      getTabStops(list)
        .at(event.shiftKey ? -1 : 0)
        ?.focus();
    }
  }

  #place(): void {
    const list = this.#list.current;

    if (!this.props.usePortal || !this.#opener || !list) {
      return;
    }

    const isFixed = getComputedStyle(list).position === "fixed";
    this.#openerBox ??= this.#opener.getBoundingClientRect();
    const opener = this.#openerBox;
    const left = opener.left + (isFixed ? 0 : scrollX);
    const top = opener.top + (isFixed ? 0 : scrollY);
    const right = left + opener.width;
    const bottom = top + opener.height;
    const { width, height } = list.getBoundingClientRect();
    const isLeft = left + width > innerWidth;
    const isAbove = bottom + gap + height > innerHeight;
    const menuStyle = {
      top: `${isAbove ? top - height - gap : bottom + gap}px`,
      left: `${isLeft ? right - width : left}px`,
    };
    const { menuStyle: current } = this.state.place ?? {};

    if (menuStyle.top !== current?.top || menuStyle.left !== current.left) {
      const position = { top: isAbove, bottom: !isAbove, left: isLeft, right: !isLeft };
      this.setState({ place: { position, menuStyle } });
    }
  }

  #appear(wasOpen: boolean): void {
    if (this.isOpen) {
      this.#openerBox = wasOpen ? this.#openerBox : undefined;
      this.#place();
    }

    if (this.isOpen && !wasOpen) {
      if (this.props.autoFocus) {
        this.focusNextItem();
      }

      this.#letTypingIn();
      this.#letTypingIn = this.#list.current ? leaveTypingOut(this.#list.current) : noop;
    }
  }
}

/** A menu inside an item, which is always open. */
export const SubMenu = ({ className, ...props }: Partial<MenuProps>) => (
  <ToolbarContext value={false}>
    <Menu
      isOpen
      open={noop}
      close={noop}
      position={{}}
      closeOnClickItem={false}
      closeOnClickOutside={false}
      {...props}
      className={cssNames("SubMenu", className)}
    />
  </ToolbarContext>
);
