/*
 * Turns the user's font and colour preferences into options for the library's terminal.
 * `getOptions` gives the values of the moment for opening one, and `follow` then keeps an open
 * terminal in step until its result is disposed of.
 */
import type { Terminal } from "@xterm/xterm";
import { autorun } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { addEventListener } from "#core/utilities/events/event-emitter.ts";
import { xtermColorThemeInjectable } from "#settings/themes/contracts.ts";
import {
  terminalFontFamilyInjectable,
  terminalFontSizeInjectable,
} from "#settings/user-preferences/contracts.ts";

/** What the library would draw beside the marks of a search. */
const noBorder = { overviewRulerBorder: "#00000000" };

/**
 * The quotes keep a name with spaces together, as in `"Fira Code", monospace`, and the second
 * family steps in when the first is not installed.
 */
const toFontFamily = (name: string) => `"${name}", monospace`;

/** How the user wants terminals to look. */
export const terminalLookInjectable = make("terminal-look", (di) => {
  const fontSize = di.inject(terminalFontSizeInjectable);
  const fontFamily = di.inject(terminalFontFamilyInjectable);
  const colors = di.inject(xtermColorThemeInjectable);
  const logInfo = di.inject(logInfoInjectionToken);

  return {
    getOptions: () => ({
      fontSize: fontSize.get(),
      fontFamily: toFontFamily(fontFamily.get()),
      theme: { ...colors.get(), ...noBorder },
    }),

    /** Keeps a terminal so. Its characters may have another size after each call of `onResize`. */
    follow: (
      { options }: Terminal,
      element: HTMLElement,
      {
        onResize,
        hasOwnFontSize = false,
      }: {
        readonly onResize: () => void;
        /**
         * Leaves the font size given at the opening alone, as a screen copy needs.
         */
        readonly hasOwnFontSize?: boolean;
      },
    ) =>
      disposer(
        autorun(() => {
          // Colours have an `autorun` of their own, so a new theme does not cause a fit. The
          // element is coloured too, because the library's viewport has no background in our
          // stylesheet.
          const theme = colors.get();
          options.theme = { ...theme, ...noBorder };
          element.style.backgroundColor = theme.background;
        }),
        autorun(() => {
          // Each `autorun` also runs once at the start, so `onResize` may be called before
          // `follow` returns.
          const size = fontSize.get();

          if (!hasOwnFontSize) {
            logInfo(`[TERMINAL]: set fontSize to ${size}`);
            options.fontSize = size;
            onResize();
          }
        }),
        autorun(() => {
          logInfo(`[TERMINAL]: set fontFamily to ${fontFamily.get()}`);
          options.fontFamily = toFontFamily(fontFamily.get());
          onResize();
        }),
        addEventListener(document.fonts, "loadingdone", () => {
          // Characters are measured only when the name of the font changes.
          options.fontFamily = "monospace";
          // Setting the same name again would change nothing, so the detour over `monospace` makes
          // the library measure the font that has just loaded.
          options.fontFamily = toFontFamily(fontFamily.get());
          onResize();
        }),
      ),
  };
});
