import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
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
export const windowRecordsInjectionToken = getInjectionToken2<
  () => () => Promise<readonly WindowRecord[]>
>({ id: "window-records", cardinality: "one" })();

/** Empty until this window knows. */
export const windowRecordsReactiveInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly WindowRecord[]>
>({ id: "window-records-reactive", cardinality: "one" })();

/** Also of a window that somebody has just asked to open. Nothing when none of this id opens in time. */
export const windowRecordOfInjectionToken = getInjectionToken2<
  () => (window: WindowId) => Promise<WindowRecord | undefined>
>({ id: "window-record-of", cardinality: "one" })();

export const displayRecordsInjectionToken = getInjectionToken2<
  () => () => Promise<readonly DisplayRecord[]>
>({ id: "display-records", cardinality: "one" })();

/** Empty until this window knows. */
export const displayRecordsReactiveInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly DisplayRecord[]>
>({ id: "display-records-reactive", cardinality: "one" })();

// What is asked of a window that is not open does nothing.

/** Brings a window to the front. Of several in turn, the last lies on top. */
export const focusWindowInjectionToken = getInjectionToken2<
  () => (window: WindowId) => Promise<void>
>({ id: "focus-window", cardinality: "one" })();

export type WindowArrangement = readonly {
  readonly window: WindowId;
  readonly bounds: Partial<Bounds>;
}[];

/** Places many windows at once. What is left out of their bounds stays. */
export const setWindowBoundsInjectionToken = getInjectionToken2<
  () => (arrangement: WindowArrangement) => Promise<void>
>({ id: "set-window-bounds", cardinality: "one" })();

/** Resolves once the window shows so. */
export const setWindowStateInjectionToken = getInjectionToken2<
  () => (window: WindowId, state: WindowState) => Promise<void>
>({ id: "set-window-state", cardinality: "one" })();

/**
 * Opens a window that does what the described one did, and gives its id as soon as it is listed. Whoever
 * opened the described one still reaches the new one by the old id.
 */
export const reopenWindowInjectionToken = getInjectionToken2<
  () => (reopening: WindowReopening, placement?: ReopenPlacement) => Promise<WindowId | undefined>
>({ id: "reopen-window", cardinality: "one" })();

export const canReopenWindowInjectionToken = getInjectionToken2<
  () => (reopening: WindowReopening) => Promise<boolean>
>({ id: "can-reopen-window", cardinality: "one" })();

export const canReopenWindowReactiveInjectionToken = getInjectionToken2<
  (reopening: WindowReopening) => IComputedValue<boolean>
>({ id: "can-reopen-window-reactive", cardinality: "one" })();

/** From the closing of a sub-window on, for 180 days, what it can be opened again from. */
export const describeClosedWindowInjectionToken = getInjectionToken2<
  () => (window: WindowId) => Promise<WindowReopening | undefined>
>({ id: "describe-closed-window", cardinality: "one" })();
