import {
  type ComponentProps,
  createContext,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { Div } from "#ui/elements/elements.ts";

type Position = Partial<Record<"top" | "bottom" | "left" | "right", boolean>>;

export type MenuProps = Omit<ComponentProps<"div">, "children" | "ref"> & {
  /** The open state is its owner's, whom it asks to change it. */
  readonly isOpen?: boolean | undefined;
  readonly open: () => void;
  readonly close: () => void;
  /** The id of the element that opens it. */
  readonly htmlFor?: string | undefined;
  readonly toggleEvent?: string | undefined;
  /** Beside the parent, unless it is in a portal. */
  readonly position?: Position | undefined;
  readonly usePortal?: boolean | HTMLElement | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly closeOnClickItem?: boolean | undefined;
  readonly closeOnClickOutside?: boolean | undefined;
  readonly closeOnScroll?: boolean | undefined;
  readonly children?: ReactNode;
};

/** The menu around an item. */
export const MenuContext = createContext<
  Pick<MenuProps, "isOpen" | "close" | "closeOnClickItem"> | undefined
>(undefined);

/** In pixels, between a menu and what has opened it. */
const gap = 8;

const getPlace = (opener: DOMRect, menu: DOMRect) => ({
  left: opener.left + menu.width > innerWidth ? opener.right - menu.width : opener.left,
  top:
    opener.bottom + gap + menu.height > innerHeight
      ? opener.top - menu.height - gap
      : opener.bottom + gap,
});

/** A menu as extensions of older versions write it. New ones take `dropDownMenu`. */
export const Menu = ({
  isOpen = false,
  open,
  close,
  htmlFor,
  toggleEvent = "click",
  position = { right: true, bottom: true },
  usePortal = false,
  autoFocus = false,
  closeOnClickItem = true,
  closeOnClickOutside = true,
  closeOnScroll = false,
  className,
  children,
  ...props
}: MenuProps) => {
  const list = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState({ left: -1_000, top: -1_000 });
  const latest = useRef({ isOpen, open, close });
  latest.current = { isOpen, open, close };
  const getOpener = () => (htmlFor === undefined ? null : document.getElementById(htmlFor));

  useEffect(() => {
    const opener = getOpener();
    const toggle = () => (latest.current.isOpen ? latest.current.close() : latest.current.open());
    opener?.addEventListener(toggleEvent, toggle);

    return () => opener?.removeEventListener(toggleEvent, toggle);
  }, [htmlFor, toggleEvent]);

  const findPlace = () => {
    const opener = getOpener();

    if (usePortal && opener && list.current) {
      setPlace(getPlace(opener.getBoundingClientRect(), list.current.getBoundingClientRect()));
    }
  };

  useLayoutEffect(() => {
    if (isOpen) {
      findPlace();
    }

    if (isOpen && autoFocus) {
      list.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
    }
  }, [isOpen]);

  useEffect(() => {
    if (!isOpen) {
      return undefined;
    }

    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const isOutside = ({ target }: Event) =>
      ![list.current, getOpener()].some((element) => element?.contains(target as Node));

    window.addEventListener("contextmenu", () => latest.current.close(), options);
    window.addEventListener("resize", findPlace, options);
    // Clicks in a frame are told to nobody else.
    window.addEventListener(
      "blur",
      () => document.activeElement?.tagName === "IFRAME" && latest.current.close(),
      options,
    );

    if (closeOnClickOutside) {
      window.addEventListener(
        "click",
        (event) => isOutside(event) && latest.current.close(),
        options,
      );
    }

    if (usePortal && closeOnScroll) {
      window.addEventListener(
        "scroll",
        (event) => isOutside(event) && latest.current.close(),
        options,
      );
    }

    return () => listening.abort();
  }, [isOpen, closeOnClickOutside, closeOnScroll, usePortal]);

  const press = (event: KeyboardEvent) => {
    const items = [...(list.current?.querySelectorAll<HTMLElement>('[tabindex="0"]') ?? [])];
    const index = items.indexOf(document.activeElement as HTMLElement);
    const next = { ArrowDown: items[index + 1], ArrowUp: items[Math.max(index - 1, 0)] }[event.key];

    if (event.key === "Escape") {
      event.stopPropagation();
      close();
    } else if (next) {
      event.preventDefault();
      next.focus();
    }
  };

  const menu = isOpen && (
    <MenuContext value={{ isOpen, close, closeOnClickItem }}>
      <Div
        role="menu"
        onKeyDown={press}
        {...props}
        $ref={list}
        $className={["Menu", { ...position, portal: Boolean(usePortal) }, className]}
        style={{ ...props.style, ...(usePortal && place) }}
      >
        {children}
      </Div>
    </MenuContext>
  );

  return usePortal ? createPortal(menu, usePortal === true ? document.body : usePortal) : menu;
};

/** A menu inside an item, which is always open. */
export const SubMenu = ({ className, ...props }: Partial<MenuProps>) => (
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
);

export const menuStylesheet = asStylesheet({
  id: "ui/components/menus/menu.css",
  css: `
.Menu {
  position: absolute;
  z-index: 101;
  margin: 8px 0;
  padding: 4px 0;
  border: 1px solid var(--borderColor);
  border-radius: 4px;
  background: var(--backgroundPrimary);

  &:empty { display: none; }
  &.left { left: 0; }
  &.right { right: 0; }
  &.top { bottom: 100%; }
  &.bottom { top: 100%; }
  &.portal { position: fixed; right: auto; bottom: auto; margin: 0; }
  &.SubMenu { position: static; }
}
`,
});
