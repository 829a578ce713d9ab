import type { ISearchOptions } from "@xterm/addon-search";
import type { IComputedValue } from "mobx";
import type { ReactNode } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { TypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { TerminalMessage } from "#terminal/frames/contracts.ts";

export type TerminalSize = { readonly cols: number; readonly rows: number };

/** The screen of a terminal, as something that can be written to another one. */
export type TerminalScreen = TerminalSize & { readonly data: string };

export type SearchResults = { readonly resultIndex: number; readonly resultCount: number };

export type TransportEvents = {
  /** It is known whether there is a shell. What the terminal had shown until then is about the connection. */
  readonly ready: readonly [];
  readonly data: readonly [data: string];
  /** The shell has ended. */
  readonly close: readonly [];
};

/** Joins a terminal with its shell. */
export type TerminalTransport = {
  readonly on: TypedEventEmitter<TransportEvents>["on"];
  readonly isReady: IComputedValue<boolean>;
  readonly sendMessage: (message: TerminalMessage) => void;
  readonly sendTerminalSize: (size: TerminalSize) => void;
};

/**
 * Draws a terminal, and outlives the views that show it: they attach its element to one of their own, and
 * detach it again.
 */
export type Emulator = {
  readonly element: HTMLElement;
  readonly write: (text: string) => void;
  /** As if the user had pasted it. */
  readonly paste: (text: string) => void;
  readonly attachTo: (container: HTMLElement) => void;
  readonly detach: () => void;
  readonly focus: () => void;
  readonly blur: () => void;
  /** Takes on the size of its container after a pause, since sizes change in bursts. */
  readonly fit: () => void;
  /** With so many of the lines that have left the screen. */
  readonly getScreen: (scrollback: number) => TerminalScreen;
  readonly onScreenChange: (listener: () => void) => Disposer;
  readonly findNext: (text: string, options?: ISearchOptions) => boolean;
  readonly findPrevious: (text: string, options?: ISearchOptions) => boolean;
  readonly onDidChangeResults: (listener: (results: SearchResults) => void) => Disposer;
  readonly clearSearchDecorations: () => void;
  readonly dispose: Disposer;
};

type EmulatorOptions = {
  readonly transport: TerminalTransport;
  readonly size?: TerminalSize | undefined;
  /** Whether commands of others wait for the shell, too. What was typed before it was there would tear them. */
  readonly hasCommandsWaiting?: () => boolean;
  /** Tells whether the key has done its work. */
  readonly onKey?: (event: KeyboardEvent) => boolean;
  /** Called before what the user pastes, since no key tells of it when he does so by the mouse. */
  readonly onPaste?: (() => void) | undefined;
  /** Is given links that are not of the web. */
  readonly onLink?: ((link: string) => void) | undefined;
};

/** It is loaded with the first terminal. */
export const createEmulatorInjectionToken =
  getServiceInjectionToken<(options: EmulatorOptions) => Promise<Emulator>>("create-emulator");

/** Shows a screen to look at only. A change of the screen is written as it comes. */
export type ScreenCopy = {
  readonly element: HTMLElement;
  readonly show: (screen: TerminalScreen) => void;
  readonly dispose: Disposer;
};

export const createScreenCopyInjectionToken =
  getServiceInjectionToken<
    (container: HTMLElement, options: { readonly fontSize: number }) => Promise<ScreenCopy>
  >("create-screen-copy");

/** Keeps what terminals show for a page that is loaded anew. */
export const terminalScreensInjectionToken = getServiceInjectionToken<{
  /** The text that brings back what the page before had shown. It is there once. */
  readonly take: (terminalId: string) => string | undefined;
  /** From then on the screen is kept as the page goes, until the function that it gives is called. */
  readonly keep: (terminalId: string, emulator: Emulator) => Disposer;
}>("terminal-screens");

/** The line above a terminal in which users search it. What else is to stand there are its children. */
export const TerminalToolbar = getInjectionTokenComponent2<{
  readonly emulator: Emulator | undefined;
  readonly children?: ReactNode;
}>({ id: "terminal-toolbar" })();

/** Stands below a terminal whose shell has ended, so that the user can go on in another one. */
export const EndedShell = getInjectionTokenComponent2<{ readonly restart: () => void }>({
  id: "ended-shell",
})();

/** The name of the search field above terminals, for shortcuts. */
export const terminalSearchInputId = "terminal-search-input";
