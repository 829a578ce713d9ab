/*
 * Provides the minimize, maximize and close buttons and the button for the application menu, and
 * places them in the top bar and, for the former, in the header of sub-windows too. A click sends
 * a message over a channel; nothing here changes a window directly. Whether the window buttons
 * show depends on an injected answer, which this module gives as true, so with it they render
 * nothing.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { subWindowHeaderBarItemInjectionToken } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import {
  openAppMenuAsContextMenuChannel,
  platformDrawsWindowControlsInjectionToken,
  type WindowAction,
  windowActionChannel,
} from "#shell/windows/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { MenuIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { leftItemInjectionToken, rightItemInjectionToken } from "../contracts.ts";

// What stands in for the frame of a window. Main acts on the window that the user is in.

/** Our windows are those of a browser, to which every system gives a frame. */
export const platformDrawsWindowControlsInjectable = provide(
  platformDrawsWindowControlsInjectionToken,
  () => () => true,
);

/**
 * The action travels as the message, so one channel serves all three buttons.
 */
export const sendMessageToWindowActionChannelInjectable = make(
  "send-message-to-window-action-channel",
  (di) => (action: WindowAction) =>
    di.inject(sendMessageToChannelInjectionToken)(windowActionChannel, action),
);

/**
 * The order is that on screen, and `close` has to stay last: the stylesheet finds it by
 * `:last-child`. `as const` keeps the actions as literals, which `WindowAction` needs.
 */
const buttons = [
  { action: "minimize", material: "minimize", label: "Minimize" },
  { action: "toggle-maximize", material: "crop_square", label: "Maximize" },
  { action: "close", material: "close", label: "Close" },
] as const;

/**
 * Shared by the top bar and the sub-window header, so a change here shows in both.
 */
const WindowControls = () => {
  const act = useInject(sendMessageToWindowActionChannelInjectable);

  // The hook stands before `&&` and so runs on each render, as React requires. When the platform
  // draws the controls, the result is `false`, which React renders as nothing.
  return (
    !useInject(platformDrawsWindowControlsInjectionToken)() && (
      <div className="WindowControls">
        {buttons.map(({ action, material, label }) => (
          <button key={action} type="button" aria-label={label} onClick={() => act(action)}>
            <Icon material={material} small />
          </button>
        ))}
      </div>
    )
  );
};

export const windowControlsTopBarItemInjectable = getInjectable({
  id: "window-controls-top-bar-item",
  injectionToken: rightItemInjectionToken,
  // Items ascend from left to right, so 900 puts the buttons to the right of items with lower
  // numbers.
  instantiate: () => ({ orderNumber: 900, Component: WindowControls }),
});

export const windowControlsSubWindowHeaderBarItemInjectable = getInjectable({
  id: "window-controls-sub-window-header-bar-item",
  injectionToken: subWindowHeaderBarItemInjectionToken,
  // Here the side is a field of the item, whereas in the top bar the choice of token decides it.
  // `as const` keeps it from widening to `string`.
  instantiate: () => ({ side: "right" as const, orderNumber: 900, Component: WindowControls }),
});

/**
 * Takes no parameters, so it can serve directly as a click handler: an event passed to it isn't
 * sent along.
 */
export const emitOpenAppMenuAsContextMenuInjectable = make(
  "emit-open-app-menu-as-context-menu",
  (di) => () => di.inject(sendMessageToChannelInjectionToken)(openAppMenuAsContextMenuChannel),
);

/**
 * Both hooks run on each render, also on a Mac, where nothing is shown.
 */
const ApplicationMenuButton = () => {
  const openMenu = useInject(emitOpenAppMenuAsContextMenuInjectable);

  // A Mac has the menu at the top of its screen.
  return (
    !useInject(isMacInjectable) && (
      <Button
        $size="xl"
        $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
        $interactive
        aria-label="Menu"
        $onClick={openMenu}
      >
        <MenuIcon $size="l" />
      </Button>
    )
  );
};

export const contextMenuTopBarItemInjectable = getInjectable({
  id: "context-menu-top-bar-item",
  injectionToken: leftItemInjectionToken,
  // The low number keeps the menu button to the left of items with higher ones.
  instantiate: () => ({ orderNumber: 10, Component: ApplicationMenuButton }),
});

/**
 * The rule for the last button is more specific than the general hover rule, so hovering over
 * `close` shows the error colour instead of the usual background.
 */
export const windowControlsStylesheet = asStylesheet({
  id: "workspace/window-controls",
  css: `
.WindowControls {
  display: flex;

  > button {
    width: 32px;
    height: 28px;
    color: var(--textColorAccent);

    &:is(:hover, :active) { background: var(--iconActiveBackground); }
    &:last-child:hover { background: var(--colorSoftError); color: white; }
  }
}
`,
});
