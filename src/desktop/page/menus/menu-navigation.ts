import { createTypeAhead } from "../dialogs/type-ahead.ts";

/** For so long the pointer may cross other entries on its way into a submenu. */
const hoverDelay = 200;

const buttonsOf = (menu: Element) => [
  ...menu.querySelectorAll<HTMLButtonElement>(":scope > button:enabled"),
];

/** A submenu stands right behind the button that opens it. */
const submenuOf = (button: Element) => {
  const next = button.nextElementSibling;

  return next instanceof HTMLElement && next.popover ? next : undefined;
};

/** Opens the submenu of a button, if it has one, and goes on in there. */
export const enterSubmenu = (button: HTMLElement) => {
  const submenu = submenuOf(button);

  if (submenu) {
    submenu.showPopover({ source: button });
    buttonsOf(submenu)[0]?.focus();
  }
};

const leaveSubmenu = (menu: Element) => {
  const button = menu.previousElementSibling;

  if (menu instanceof HTMLElement && button instanceof HTMLElement) {
    menu.hidePopover();
    button.focus();
  }
};

/** Makes a listener that moves the focus through a menu and its submenus as the keys say. */
export const createKeyListener = () => {
  const findTyped = createTypeAhead();

  return (event: KeyboardEvent) => {
    const focused = event.target as HTMLElement;
    const menu = focused.closest("[role=menu]");

    if (!menu) {
      return;
    }

    const buttons = buttonsOf(menu);
    const current = buttons.indexOf(focused as HTMLButtonElement);
    const moves: Readonly<Record<string, () => void>> = {
      ArrowDown: () => buttons[(current + 1) % buttons.length]?.focus(),
      ArrowUp: () => buttons.at(Math.max(current, 0) - 1)?.focus(),
      Home: () => buttons[0]?.focus(),
      End: () => buttons.at(-1)?.focus(),
      ArrowRight: () => enterSubmenu(focused),
      ArrowLeft: () => leaveSubmenu(menu),
      Escape: () => menu.closest("dialog")?.close(),
    };
    const labels = buttons.map(({ textContent }) => textContent);
    const typed = findTyped(event, labels, current);

    // These two push the button.
    if (event.key !== "Enter" && event.key !== " ") {
      event.preventDefault();
      moves[event.key]?.();

      if (typed !== undefined) {
        buttons[typed]?.focus();
      }
    }
  };
};

/** Highlights the entry under the pointer, and opens its submenu when the pointer stays. */
export const followPointer = ({ target }: Event) => {
  const button = target instanceof Element && target.closest<HTMLElement>("button:enabled");

  if (!button || button.matches(":focus")) {
    return;
  }

  button.focus();

  setTimeout(() => {
    if (button.matches(":focus")) {
      button.parentElement?.querySelector<HTMLElement>(":scope > :popover-open")?.hidePopover();
      submenuOf(button)?.showPopover({ source: button });
    }
  }, hoverDelay);
};
