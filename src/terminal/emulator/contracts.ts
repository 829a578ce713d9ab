import type { ISearchOptions } from "@xterm/addon-search";
import type { ReactNode } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

export type TerminalSize = { readonly cols: number; readonly rows: number };

/** What a terminal of a window shows, as something that can be written to a terminal. */
export type TerminalScreen = TerminalSize & { readonly data: string };

export type SearchResults = { readonly resultIndex: number; readonly resultCount: number };

/**
 * Draws a terminal, and outlives the views that show it: they attach its element to one of their own, and
 * detach it again.
 */
export type Emulator = {
  /** Calls back once it has drawn the text. */
  readonly write: (text: string, onDrawn?: () => void) => void;
  /** As if the user had pasted it. */
  readonly paste: (text: string) => void;
  /** Forgets all that was written so far. */
  readonly reset: () => void;
  readonly attachTo: (container: HTMLElement) => void;
  readonly detach: () => void;
  readonly focus: () => void;
  /** Takes on the size of its container after a pause, since sizes change in bursts. */
  readonly fit: () => void;
  readonly getSize: () => TerminalSize;
  /** With so many of the lines that have left the screen. */
  readonly getScreen: (scrollback: number) => TerminalScreen;
  readonly findNext: (text: string, options?: ISearchOptions) => boolean;
  readonly findPrevious: (text: string, options?: ISearchOptions) => boolean;
  readonly onDidChangeResults: (listener: (results: SearchResults) => void) => Disposer;
  readonly clearSearchDecorations: () => void;
  readonly dispose: Disposer;
};

export type EmulatorOptions = {
  readonly size?: TerminalSize | undefined;
  /** What the user types or pastes. */
  readonly onInput: (text: string) => void;
  readonly onResize: (size: TerminalSize) => void;
  /** Tells whether the key has done its work. */
  readonly onKey?: (event: KeyboardEvent) => boolean;
};

/** It is loaded with the first terminal. */
export const createEmulatorInjectionToken = getInjectionToken2<
  () => (options: EmulatorOptions) => Promise<Emulator>
>({ id: "create-emulator", cardinality: "one" })();

/** The line above a terminal in which users search it. What else is to stand there are its children. */
export const TerminalToolbar = getInjectionTokenComponent2<{
  readonly emulator: Emulator | undefined;
  readonly children?: ReactNode;
}>({ id: "terminal-toolbar" })();

/** The name of its search field, for shortcuts. */
export const terminalSearchInputId = "terminal-search-input";
