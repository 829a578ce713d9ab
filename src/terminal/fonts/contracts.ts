import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

/** A font for terminals. The user's preference names it, exactly. */
export type TerminalFont = {
  readonly name: string;
  /** Where its file is: a data URL, or an address in our own page. */
  readonly url: string;
};

export const terminalFontInjectionToken = getInjectionToken2<() => TerminalFont>({
  id: "terminal-font",
  cardinality: "zero-or-many",
})();

/** All of them, to choose from. */
export const terminalFontsInjectionToken =
  getServiceInjectionToken<readonly TerminalFont[]>("terminal-fonts");
