import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Bounds, WindowState } from "#desktop/contracts.ts";
import type { KeptSubWindow } from "#shell/sub-windows/kinds/contracts.ts";
import type { SubWindowRef, WindowId } from "#shell/window-messaging/contracts.ts";
import type { WindowPlacement } from "#shell/windows/contracts.ts";

// Every window sees and arranges all windows, and can open sub-windows again that were closed.

/** An open window. What it tells follows the window, and is what it told first once that has closed. */
export type WindowRecord = {
  readonly window: WindowId;
  readonly title: IComputedValue<string>;
  readonly bounds: IComputedValue<Bounds>;
  /** Where the window returns to from another state. */
  readonly normalBounds: IComputedValue<Bounds>;
  readonly state: IComputedValue<WindowState>;
  readonly isFocused: IComputedValue<boolean>;
  readonly displayId: IComputedValue<number | undefined>;
  readonly isResizable: boolean;
  readonly minimumSize: { readonly width: number; readonly height: number };
  /** Nothing for a window that can't be opened again, as the application window. */
  readonly describeReopening: () => Promise<WindowReopening | undefined>;
};

export type DisplayRecord = {
  readonly id: number;
  readonly isPrimary: IComputedValue<boolean>;
  /** The part that panels and docks leave free. */
  readonly workArea: IComputedValue<Bounds>;
};

/** From this a sub-window can be opened again, after any time. Whoever keeps it, as JSON, reads nothing in it. */
export type WindowReopening = {
  readonly kindId: string;
  readonly title: string;
  /** There when the user has named the window. */
  readonly name?: string;
  readonly opening: SubWindowRef;
  readonly kept: KeptSubWindow;
};

export type ReopenPlacement = Omit<WindowPlacement, "state"> & {
  readonly state?: WindowState;
  /** Opens a window that tells the user so when the described one can't be opened any more. */
  readonly tellWhenOutOfDate?: boolean;
};

/** The application window first, then the sub-windows in the order that they opened in. */
export const windowRecordsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly WindowRecord[]>>("window-records");

/** Empty until this window knows. */
export const windowRecordsReactiveInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly WindowRecord[]>>("window-records-reactive");

/** Also of a window that somebody has just asked to open. Nothing when none of this id opens in time. */
export const windowRecordOfInjectionToken =
  getServiceInjectionToken<(window: WindowId) => Promise<WindowRecord | undefined>>(
    "window-record-of",
  );

export const displayRecordsInjectionToken =
  getServiceInjectionToken<() => Promise<readonly DisplayRecord[]>>("display-records");

/** Empty until this window knows. */
export const displayRecordsReactiveInjectionToken = getServiceInjectionToken<
  IComputedValue<readonly DisplayRecord[]>
>("display-records-reactive");

// What is asked of a window that is not open does nothing.

/** Brings a window to the front. Of several in turn, the last lies on top. */
export const focusWindowInjectionToken =
  getServiceInjectionToken<(window: WindowId) => Promise<void>>("focus-window");

export type WindowArrangement = readonly {
  readonly window: WindowId;
  readonly bounds: Partial<Bounds>;
}[];

/** Places many windows at once. What is left out of their bounds stays. */
export const setWindowBoundsInjectionToken =
  getServiceInjectionToken<(arrangement: WindowArrangement) => Promise<void>>("set-window-bounds");

/** Resolves once the window shows so. */
export const setWindowStateInjectionToken =
  getServiceInjectionToken<(window: WindowId, state: WindowState) => Promise<void>>(
    "set-window-state",
  );

/**
 * Opens a window that does what the described one did, and gives its id as soon as it is listed. Whoever
 * opened the described one still reaches the new one by the old id.
 */
export const reopenWindowInjectionToken =
  getServiceInjectionToken<
    (reopening: WindowReopening, placement?: ReopenPlacement) => Promise<WindowId | undefined>
  >("reopen-window");

export const canReopenWindowInjectionToken =
  getServiceInjectionToken<(reopening: WindowReopening) => Promise<boolean>>("can-reopen-window");

export const canReopenWindowReactiveInjectionToken = getInjectionToken2<
  (reopening: WindowReopening) => IComputedValue<boolean>
>({ id: "can-reopen-window-reactive", cardinality: "one" })();

/** From the closing of a sub-window on, for 180 days, what it can be opened again from. */
export const describeClosedWindowInjectionToken =
  getServiceInjectionToken<(window: WindowId) => Promise<WindowReopening | undefined>>(
    "describe-closed-window",
  );
