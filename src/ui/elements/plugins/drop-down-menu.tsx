/*
 * Attaches a menu to an element, to be opened by a click, a right click or hovering. The plugin
 * gives the element its class and props and wraps it in a component that keeps the open menu as
 * state and contributes the handlers for the chosen mode. These handlers go through open and
 * close, which also deal with the timer for hovering and with the focus. The menu is rendered next
 * to the element, inside a span that keeps its clicks and focus events from the elements around.
 */
import {
  type HTMLAttributes,
  type KeyboardEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { stopPropagation } from "#core/utilities/page/stop-propagation.ts";
import { onTrigger } from "#core/utilities/page/triggers.ts";
import { keepTabInside } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { DropDownMenu, type DropDownMenuSpec } from "#ui/components/drop-down-menu/contracts.ts";
import { AnchorContext, useAnchorNameFor } from "#ui/elements/anchors/anchor-name.ts";
import { HeldAnchor } from "#ui/elements/anchors/held-anchor.tsx";
import type { Point } from "../anchored-at.ts";
import { type EnabledProps, isDisabled } from "../is-disabled.ts";
import { onRightTriggerInjectable } from "../on-right-trigger.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";
import { useOnOutsideClick } from "../use-on-outside-click.ts";
import { anchorClass } from "./anchor.tsx";

/** How long a menu that opened on hover outlives the pointer, in milliseconds. */
const closeDelay = 200;

/**
 * takesFocus is false only when the pointer opens the menu by hovering. anchorPoint is set only by
 * a right click with the pointer.
 */
type OpenMenu = { readonly takesFocus: boolean; readonly anchorPoint?: Point | undefined };

const DropDownMenuWrapperComponent = ({
  spec,
  isDisabled,
  unfolds,
  contributeRef,
  contributeProps,
  children,
}: WrapperProps & {
  readonly spec: DropDownMenuSpec;
  readonly isDisabled: boolean;
  /** Whether who hears the screen is told that it is open. Rows and tabs are more than the door to a menu. */
  readonly unfolds: boolean;
}) => {
  const { openOn = "click" } = spec;
  // Undefined while the menu is closed.
  const [menu, setMenu] = useState<OpenMenu>();
  const isOpen = menu !== undefined;
  const trigger = useRef<HTMLElement>(null);
  const holder = useRef<HTMLSpanElement>(null);
  const onRightTrigger = useInject(onRightTriggerInjectable);
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const anchorName = useAnchorNameFor(trigger, isOpen);
  // close writes this ref, and the cleanup in the hook reads it once the menu has closed.
  const restoreFocus = useRestoreFocus(isOpen, trigger);

  // The element is not drawn anew when only its menu opens or closes.
  useLayoutEffect(() => {
    const { current: element } = trigger;

    if (!isOpen || !element) {
      return;
    }

    // Sets on the element itself what contributeProps below passes for its next rendering. The two
    // must agree, or the attributes would change with a rendering.
    const show = (isShown: boolean) => {
      element.toggleAttribute("data-shows-menu", isShown);

      if (unfolds) {
        element.ariaExpanded = String(isShown);
      }
    };
    show(true);

    return () => show(false);
  }, [isOpen, unfolds]);

  // The element may still have the handlers of an earlier rendering.
  const latest = useRef({ isOpen, isDisabled });
  latest.current = { isOpen, isDisabled };

  // React would remember each click until the next rendering, for every closed menu of the page.
  const outsideClick = useOnOutsideClick(() => latest.current.isOpen && setMenu(undefined));

  const cancelClose = () => clearTimeout(closeTimer.current);
  useEffect(
    () => () => {
      // A pending close would otherwise still run after the cleanup.
      clearTimeout(closeTimer.current);
      // Nobody expects it in a tab that is shown again.
      setMenu(undefined);
    },
    [],
  );

  const close = () => {
    const { activeElement } = document;
    // Has to be decided before the menu goes, while the focus can still be found in it. If the
    // user has moved on to a field elsewhere, the focus stays there.
    restoreFocus.current = isNowhere(activeElement) || holder.current?.contains(activeElement);
    setMenu(undefined);
  };

  const scheduleClose = () => {
    cancelClose();
    // If the pointer leaves the element and reaches the menu after 150 ms, the timer is cancelled
    // and the menu stays. After 200 ms it closes.
    closeTimer.current = setTimeout(close, closeDelay);
  };

  const open = (opened: OpenMenu) => {
    cancelClose();

    // A right click opens the menu of a disabled element, too.
    if (!latest.current.isDisabled || openOn === "right-click") {
      setMenu(opened);
    }
  };

  const toggle = (anchorPoint?: Point) =>
    latest.current.isOpen ? close() : open({ takesFocus: true, anchorPoint });

  const handlersByMode: Record<typeof openOn, HTMLAttributes<HTMLElement>> = {
    click: {
      onClick: (event) => {
        // Elements around may have click handlers or menus of their own, which should not react as
        // well.
        event.stopPropagation();
        toggle();
      },
      onKeyDown: onTrigger((event: KeyboardEvent) => {
        event.stopPropagation();
        toggle();
      }),
    },
    "right-click": {
      onContextMenu: (event) => {
        // Keeps the browser's own context menu away.
        event.preventDefault();
        event.stopPropagation();
        toggle({ x: event.clientX, y: event.clientY });
      },
      // A key has no position, so toggle gets no point here.
      onKeyDown: (event) =>
        onRightTrigger(event, () => {
          event.stopPropagation();
          toggle();
        }),
    },
    hover: {
      // Hovering must not pull the focus away from where the user is typing. The right arrow asks
      // for the menu on purpose and moves the focus, even if the pointer has already opened it:
      // the new state then has takesFocus set.
      onMouseEnter: () => open({ takesFocus: false }),
      onMouseLeave: scheduleClose,
      onKeyDown: onKey("ArrowRight", () => open({ takesFocus: true })),
    },
  };

  // Tab stays within the open menu. The left arrow undoes the right arrow that opens a menu in
  // hover mode, and has no such effect in the other modes.
  const pressInside = (event: KeyboardEvent) => {
    if (event.key === "Tab" && holder.current) {
      keepTabInside(holder.current, event.nativeEvent);
    } else if (openOn === "hover") {
      onKey("ArrowLeft", close)(event);
    }
  };

  contributeRef(trigger);
  contributeProps({
    ...outsideClick,
    "aria-haspopup": "menu",
    ...(unfolds && { "aria-expanded": isOpen }),
    ...(isOpen && { "data-shows-menu": true }),
    ...handlersByMode[openOn],
  });

  return (
    <>
      {children}
      {menu && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it has no box, and only keeps events from the elements around
        <span
          ref={holder}
          style={{ display: "contents" }}
          {...outsideClick}
          onClick={stopPropagation}
          onFocus={stopPropagation}
          onBlur={stopPropagation}
          onKeyDown={pressInside}
        >
          {openOn !== "hover" && anchorName && <HeldAnchor name={anchorName} of={trigger} />}
          <AnchorContext value={anchorName}>
            <DropDownMenu
              spec={spec}
              anchorPoint={menu.anchorPoint}
              takesFocus={menu.takesFocus}
              onClose={close}
              onMenuHoverChange={
                openOn === "hover"
                  ? (isHovered) => (isHovered ? cancelClose() : scheduleClose())
                  : undefined
              }
            />
          </AnchorContext>
        </span>
      )}
    </>
  );
};

/**
 * Swallows the one key it handles, so that the page does not scroll and menus around do not act on
 * it. Other keys pass untouched.
 */
const onKey = (key: string, callback: () => void) => (event: KeyboardEvent) => {
  if (event.key === key) {
    event.preventDefault();
    event.stopPropagation();
    callback();
  }
};

/**
 * Browsers fall back to the body when the focused element is removed.
 */
const isNowhere = (element: Element | null) => !element || element === document.body;

/** Gives the focus back to the trigger of a menu, unless the user has put it elsewhere. */
const useRestoreFocus = (
  isOpen: boolean,
  trigger: { readonly current: HTMLElement | null },
): { current: boolean | undefined } => {
  const restoreFocus = useRef<boolean>(undefined);

  useLayoutEffect(() => {
    if (!isOpen) {
      return;
    }

    // Kept from the time of opening, as the ref may already be empty when the cleanup runs.
    const element = trigger.current;
    // Stays false unless close decides otherwise. A click outside closes the menu without close,
    // and so leaves the focus alone.
    restoreFocus.current = false;

    return () => {
      if (restoreFocus.current) {
        // The cleanup runs while React is still changing the page. Afterwards the menu is gone,
        // and something opened from it may have taken the focus, hence the second look at
        // activeElement.
        queueMicrotask(() => {
          if (element?.isConnected && isNowhere(document.activeElement)) {
            element.focus();
          }
        });
      }
    };
  }, [isOpen, trigger]);

  return restoreFocus;
};

export const dropDownMenuPlugin = getPlugin({
  props: ["$dropDownMenu"],
  // A missing openOn counts as "click". With "hover" and the role "menuitem", as for a menu within
  // a menu, this adds no tabIndex, role or cursor, but unfolds is true. With "right-click" the
  // element gets a tabIndex, so that the keyboard can reach it, but no role of a button.
  getChanges: ({
    $dropDownMenu,
    tabIndex = 0,
    role,
    $cursor,
    ...props
  }: EnabledProps & {
    readonly $dropDownMenu: DropDownMenuSpec;
    readonly tabIndex?: number;
    readonly role?: string;
    readonly $cursor?: string;
  }) => ({
    classes: anchorClass,
    props: {
      ...($dropDownMenu.openOn !== "hover" && { tabIndex }),
      ...(($dropDownMenu.openOn ?? "click") === "click" && {
        role: role ?? "button",
        $cursor: $cursor ?? (isDisabled(props) ? undefined : "pointer"),
      }),
    },
    wrapper: getWrapper(DropDownMenuWrapperComponent, {
      spec: $dropDownMenu,
      isDisabled: isDisabled(props),
      unfolds: !$dropDownMenu.openOn || $dropDownMenu.openOn === "click" || role === "menuitem",
    }),
  }),
});
