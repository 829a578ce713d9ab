import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { ColorName } from "./theme-colors.ts";

export type { ColorName };

export type ThemeType = "dark" | "light";

export type TerminalColors = {
  readonly background: string;
  readonly foreground: string;
  readonly cursor: string;
  readonly cursorAccent: string;
  readonly selectionBackground: string;
  readonly black: string;
  readonly red: string;
  readonly green: string;
  readonly yellow: string;
  readonly blue: string;
  readonly magenta: string;
  readonly cyan: string;
  readonly white: string;
  readonly brightBlack: string;
  readonly brightRed: string;
  readonly brightGreen: string;
  readonly brightYellow: string;
  readonly brightBlue: string;
  readonly brightMagenta: string;
  readonly brightCyan: string;
  readonly brightWhite: string;
};

export type Theme = {
  readonly id: string;
  /** What the user picks it by. */
  readonly name: string;
  readonly type: ThemeType;
  readonly description: string;
  readonly author: string;
  /** The theme of the code editor that goes with it. */
  readonly monacoTheme: string;
  readonly colors: Readonly<Record<ColorName, string>>;
  readonly gradients: { readonly surfaceGradient: string };
  readonly terminalColors: TerminalColors;
};

/** The themes that the user can pick. */
export const ostrelThemeDeclarationInjectionToken = getInjectionToken2<() => Theme>({
  id: "ostrel-theme-declaration",
  cardinality: "zero-or-many",
})();

/** The themes that are declared now, by their id. */
export const ostrelThemesInjectionToken =
  getServiceInjectionToken<IComputedValue<ReadonlyMap<string, Theme>>>("ostrel-themes");

/**
 * The theme that this window shows. What is styled needs none of it: colours and gradients are custom
 * properties of the page. It is for what draws by itself, as charts do.
 */
export const activeThemeInjectionToken =
  getServiceInjectionToken<IComputedValue<Theme>>("active-theme");

/** The type of the active theme, for who needs no more of it. */
export const activeThemeTypeInjectable =
  getServiceInjectionToken<IComputedValue<ThemeType>>("active-theme-type");

/** The colours of this window's terminals, which the user may take from another theme. */
export const xtermColorThemeInjectable =
  getServiceInjectionToken<IComputedValue<TerminalColors>>("terminal-colors");

/** Main tells every window whether the system is dark or light now. */
export const systemThemeTypeUpdateChannel = getMessageChannel<ThemeType>(
  "system-theme-type-update",
);

/** A window asks for it at its start. */
export const initialSystemThemeTypeChannel = getRequestChannel<void, ThemeType>(
  "initial-system-theme-type",
);
