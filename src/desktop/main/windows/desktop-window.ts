import type { Peer } from "../../connection/peer.ts";
import type { Bounds, MenuRole, WindowState } from "../../contracts.ts";
import type { Events } from "../../events.ts";
import type { DevTools } from "../browser/devtools.ts";

export type WindowOptions = {
  /** The address of a page of our own. Its path and query are enough. */
  readonly address: string;
  /** What the window is called while its page has no title. */
  readonly title?: string;
  readonly bounds: Bounds;
  readonly state?: WindowState;
  readonly minimumSize?: { readonly width: number; readonly height: number };
  /** A window that is not resizable keeps the size it is given. */
  readonly isResizable?: boolean;
};

export type WindowLayout = {
  readonly title: string;
  readonly bounds: Bounds;
  /** Where the window returns to from another state. */
  readonly normalBounds: Bounds;
  readonly state: WindowState;
  readonly isFocused: boolean;
};

/** Lets pages finish their work before their windows close. */
export type LetPagesFinish = (pages: readonly Peer[]) => Promise<void>;

/** Lets the user keep windows whose pages hold something that would be lost with them. */
export type MayClose = (windows: readonly DesktopWindow[]) => Promise<boolean>;

export type WindowEvents = {
  readonly focus: undefined;
  readonly blur: undefined;
  /** The window is called otherwise, stands elsewhere, or has got or lost the focus. */
  readonly layout: WindowLayout;
  readonly close: undefined;
  /** The document stands; its scripts may still be at work. */
  readonly documentReady: undefined;
  readonly loadFailed: { readonly address: string };
  /** Its page can speak with us from now on, until the page has gone. */
  readonly pageConnected: Peer;
  readonly pageGone: Peer;
  readonly processGone: { readonly reason: string; readonly exitCode: number };
  /** Told again while it lasts, with the time since it was last told. */
  readonly notAnswering: { readonly milliseconds: number };
  readonly answering: undefined;
};

/**
 * One window of the application. It is hidden until it is shown. Once closed, it loads nothing more
 * and ignores what else it is told.
 */
export type DesktopWindow = {
  readonly on: Events<WindowEvents>["on"];
  readonly layout: () => WindowLayout;
  /** The page that the window shows now. Without one, messages are lost and requests fail. */
  readonly page: Peer;
  /** Whether the user sees the window, and its page answers. */
  readonly isAnswering: () => boolean;

  /** Settles when the first page has loaded. */
  readonly loaded: Promise<void>;
  /** Shows another page of our own. Settles when it has loaded. */
  readonly load: (address: string) => Promise<void>;
  readonly reload: () => Promise<void>;
  /** The address of its page, also of one that has gone. */
  readonly address: () => Promise<string>;

  readonly show: () => Promise<void>;
  /** Leaves the focus where it is. */
  readonly showInBackground: () => Promise<void>;
  readonly focus: () => Promise<void>;
  readonly setBounds: (bounds: Partial<Bounds>) => Promise<void>;
  readonly setState: (state: WindowState) => Promise<void>;
  /** Where it returns to from another state. It stays where it is until then. */
  readonly setNormalBounds: (bounds: Bounds) => void;
  readonly runRole: (role: MenuRole) => Promise<void>;
  /** Lets the page finish its work first. */
  readonly close: () => Promise<void>;
  /** The path of the file that the page shows in an event of this name. */
  readonly pathOfShownFile: (eventName: string) => Promise<string>;
  /** Does a command of the DevTools protocol in the page. */
  readonly command: DevTools["send"];
  /** Ends the page's process, also one that no longer answers. */
  readonly endProcess: () => Promise<void>;
};
