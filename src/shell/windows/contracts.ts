import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannelToMain, getRequestChannel } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Bounds, WindowState } from "#desktop/contracts.ts";

/** Where to put a window. What is left out stays as it is, but the state is "normal" then. */
export type WindowPlacement = {
  /** Counts only while such a display is connected. */
  readonly displayId?: number;
  readonly bounds?: Partial<Bounds>;
  readonly state?: Exclude<WindowState, "minimized">;
};

/** The measures of the bar at the top of a window, in pixels. */
type WindowTitleBarGeometry = {
  readonly rowHeight: number;
  readonly padding: number;
  readonly borderTopWidth: number;
  readonly borderBottomWidth: number;
  readonly height: number;
  /** How far down the middle of the row lies. */
  readonly rowCentre: number;
  readonly windowControlsWidth: number;
  /** Where macOS has its window buttons, level with the row. */
  readonly trafficLightPosition: { readonly x: number; readonly y: number };
};

const padding = 8;
const borderBottomWidth = 1;

export const getWindowTitleBarGeometry = ({
  rowHeight,
  borderTopWidth = 0,
}: {
  readonly rowHeight: number;
  readonly borderTopWidth?: number;
}): WindowTitleBarGeometry => {
  const rowCentre = borderTopWidth + padding + rowHeight / 2;

  if (!Number.isInteger(rowHeight) || rowHeight <= 0) {
    throw new Error(
      `A window title bar's row must be a whole number of pixels tall, not ${rowHeight}.`,
    );
  }

  if (!Number.isInteger(borderTopWidth) || borderTopWidth < 0) {
    throw new Error(
      `A window title bar's top border must be a whole number of pixels wide, not ${borderTopWidth}.`,
    );
  }

  if (!Number.isInteger(rowCentre)) {
    throw new Error(
      `A window title bar's row of ${rowHeight} pixels would be centred ${rowCentre} pixels down, between pixels, where the traffic lights cannot be level with it. Give it an even height.`,
    );
  }

  return {
    rowHeight,
    padding,
    borderTopWidth,
    borderBottomWidth,
    height: borderTopWidth + padding + rowHeight + padding + borderBottomWidth,
    rowCentre,
    windowControlsWidth: 80,
    trafficLightPosition: { x: 12, y: rowCentre - 8 },
  };
};

export const applicationWindowTitleBarGeometry = getWindowTitleBarGeometry({ rowHeight: 32 });
export const subWindowTitleBarGeometry = getWindowTitleBarGeometry({
  rowHeight: 20,
  borderTopWidth: 1,
});

/** Under this name the drawn title bar can be positioned against. */
export const windowTitleBarAnchorName = "--window-title-bar";

/** The page of the application window tells main with this that all areas have joined it. */
export const pageIsCompleteChannel = getRequestChannel("page-is-complete");

/**
 * Brings the application window to the front, which opens if need be. What it is asked for then waits in it for the
 * feature that answers. The user is told when it can't be opened, and without any window the application then ends.
 */
export const showApplicationWindowInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("show-application-window");
export const showApplicationWindowInjectable = getSharedFunction(
  "show-application-window",
  showApplicationWindowInjectionToken,
);

// The buttons that windows draw for themselves act on the window that the user is in.

export type WindowAction = "go-back" | "go-forward" | "minimize" | "toggle-maximize" | "close";

export const windowActionChannel = getMessageChannelToMain<WindowAction>("window-action");

export const openAppMenuAsContextMenuChannel = getMessageChannelToMain(
  "open-app-menu-as-context-menu",
);

/** Whether windows have a frame of the system, with its buttons. Where they have none they draw their own. */
export const platformDrawsWindowControlsInjectionToken = getServiceInjectionToken<() => boolean>(
  "platform-draws-window-controls",
);

/** How much the user has enlarged the page: 1 when not at all. The feature of `page/` has it. */
export const pageZoomFactorReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<number>
>("page-zoom-factor-reactive");
