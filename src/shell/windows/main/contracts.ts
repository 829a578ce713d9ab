import type { IComputedValue } from "mobx";
import type { FactoryOf } from "#core/container/alias.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { RequestChannel } from "#core/messaging/contracts.ts";
import type { Bounds, Display, MessageBoxOptions, WindowState } from "#desktop/contracts.ts";
import type { WindowPlacement } from "../contracts.ts";

export type OstrelWindowOptions = {
  /** Tells it from all other windows. */
  readonly id: string;
  /** Its place is kept under this from one start to the next: under its id unless given. */
  readonly placeId?: string;
  readonly kind: "application-window" | "sub-window";
  readonly title: string;
  /** The size it has while none is kept. */
  readonly defaultWidth: number;
  readonly defaultHeight: number;
  readonly minWidth: number;
  readonly minHeight: number;
  readonly resizable: boolean;
  /** Without one, and while no place is kept, it opens in the middle of the main display. */
  readonly position?: { readonly x: number; readonly y: number };
  /** Wins over the position and over what was kept. */
  readonly placement?: WindowPlacement | undefined;
  /** True unless given: a window left in full screen opens so again. */
  readonly restoresFullScreen?: boolean;
  /** The address of one of our own pages. Asked for once our pages are served. */
  readonly getContentSource: () => { readonly url: string };
  /** Runs beside the loading. The window shows when both are done. */
  readonly beforeOpen?: () => Promise<unknown>;
  readonly onFocus?: () => void;
  readonly onBlur?: () => void;
  /** Not called for a start that fails, but for one that is cut short by the close. */
  readonly onClose?: () => void;
  readonly onDomReady?: () => void;
};

export type OstrelWindowLayout = {
  readonly title: string;
  readonly bounds: Bounds;
  /** Where it returns to from another state. */
  readonly normalBounds: Bounds;
  readonly state: WindowState;
  readonly isFocused: boolean;
  readonly isResizable: boolean;
  readonly minimumSize: { readonly width: number; readonly height: number };
};

/** A window that can be opened again after it was closed. While it is closed, placing it does nothing. */
export type OstrelWindow = {
  readonly id: string;
  /** Whether it is shown. */
  readonly isVisible: IComputedValue<boolean>;
  readonly isStarting: IComputedValue<boolean>;
  /** Nothing while it is closed. */
  readonly layout: IComputedValue<OstrelWindowLayout | undefined>;
  /** Tells the page that is there now from the next one. Nothing while it loads, or after it has crashed. */
  readonly connectedPage: IComputedValue<object | undefined>;
  /** Opens it unless it is open, and shows it. Calls during a start share that start. */
  readonly start: () => Promise<void>;
  readonly show: () => Promise<void>;
  readonly close: () => Promise<void>;
  readonly send: (message: { readonly channel: string; readonly data: unknown }) => void;
  readonly reload: () => Promise<void>;
  /** What is left out stays. A window that isn't shown normally is so first. */
  readonly setBounds: (bounds: Partial<Bounds>) => Promise<void>;
  readonly setState: (state: WindowState) => Promise<void>;
  readonly place: (placement: WindowPlacement) => Promise<void>;
  readonly focus: () => Promise<void>;
};

/** Gives a window that opens when it is started. */
export const createOstrelWindowInjectable =
  getServiceInjectionToken<(options: OstrelWindowOptions) => OstrelWindow>("create-ostrel-window");

/** The displays that are connected, while it is observed. */
export const displaysInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly Display[]>>("displays");

/** Where a window of a size shows beside the mouse pointer. */
export const windowPositionAtCursorInjectable = getServiceInjectionToken<
  (size: {
    readonly width: number;
    readonly height: number;
  }) => Promise<{ readonly x: number; readonly y: number }>
>("window-position-at-cursor");

/** The application window, open or closed. */
export const applicationWindowInjectionToken =
  getServiceInjectionToken<OstrelWindow>("application-window");

/** Whether the application window has a page that all areas have joined. */
export const applicationWindowIsCompleteInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("application-window-is-complete");

/**
 * Brings the application window to the front, and has it show the user something: at once, or as soon as the feature is
 * there that answers requests of the channel.
 */
export const tellApplicationWindowInjectionToken =
  getServiceInjectionToken<
    <Request>(
      channel: RequestChannel<Request, void>,
      ...request: Parameters<FactoryOf<void, Request>>
    ) => void
  >("tell-application-window");

/** One opening of a window, as far as it takes to help it out of trouble. */
export type WindowInTrouble = {
  readonly id: string;
  readonly kind: OstrelWindowOptions["kind"];
  /** Loads the page anew, which is told that it went down. */
  readonly reload: () => Promise<void>;
  /** Gives the index of the button, or nothing when the signal took the question back. */
  readonly ask: (question: MessageBoxOptions, signal: AbortSignal) => Promise<number | undefined>;
  /** Ends the page's process, also one that no longer answers. */
  readonly crashRenderer: () => Promise<void>;
  /** Nobody loads the page again. A start that still waits for it fails, so that no window stays hidden. */
  readonly giveUp: () => void;
};

export type TroublesOfWindow = {
  readonly renderProcessGone: (details: {
    readonly reason: string;
    readonly exitCode: number;
  }) => void;
  readonly unresponsive: () => void;
  /** Told again and again, with the time since it was last told. */
  readonly stillUnresponsive: (milliseconds: number) => void;
  readonly responsive: () => void;
};

/** Called whenever a window opens, for what is to be done about its troubles. */
export const troublesOfWindowInjectionToken = getInjectionToken2<
  () => (window: WindowInTrouble) => TroublesOfWindow
>({ id: "troubles-of-window", cardinality: "zero-or-many" })();
