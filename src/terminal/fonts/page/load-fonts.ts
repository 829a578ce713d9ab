/*
 * Loads the terminal fonts in two steps: the one that the user has chosen before the first frame,
 * and the others when the window is idle after the application has loaded. Both steps go through
 * one function that remembers which names were asked for, so the second skips what the first
 * began.
 */
import { autorun } from "mobx";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeFrameStartsFirstInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { cssVar } from "#core/utilities/page/css-var.ts";
import { terminalFontFamilyInjectable } from "#settings/user-preferences/contracts.ts";
import {
  type TerminalFont,
  terminalFontInjectionToken,
  terminalFontsInjectionToken,
} from "../contracts.ts";

export const terminalFontsInjectable = provide(terminalFontsInjectionToken, (di) =>
  di.injectMany(terminalFontInjectionToken),
);

export const loadTerminalFontInjectable = make("load-terminal-font", (di) => {
  const logDebug = di.inject(logDebugInjectionToken);

  return async ({ name, url }: TerminalFont) => {
    const face = new FontFace(name, `url("${url}")`);
    // The face is added before its file has arrived, so text in this family can use it as soon as
    // loading ends.
    document.fonts.add(face);
    await face.load();
    logDebug(`Font "${name}" has now been loaded`);
  };
});

/** Starts to load the fonts that were not asked for before. */
export const loadTerminalFontsOnceInjectable = make("load-terminal-fonts-once", (di) => {
  const load = di.inject(withOrphanPromiseForInjectionToken)("load-terminal-font")(
    di.inject(loadTerminalFontInjectable),
  );
  const allFonts = di.inject(terminalFontsInjectionToken);
  // Belongs to this instance, so both startup steps have to get the same one for a font to be
  // loaded once.
  const requested = new Set<string>();

  return (isWanted: (font: TerminalFont) => boolean) => {
    const fonts = allFonts.filter((font) => isWanted(font) && !requested.has(font.name));

    for (const font of fonts) {
      // Marked before the loading ends, so a second call in the meantime skips it. A font that
      // fails to load isn't asked for again either.
      requested.add(font.name);
      load(font);
    }
  };
});

export const preloadTerminalFontsInjectable = getInjectable({
  id: "preload-terminal-fonts",
  injectionToken: beforeFrameStartsFirstInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const family = di.inject(terminalFontFamilyInjectable);
      // Compares names exactly and reads the preference just this once. If no font has that name,
      // nothing is loaded here. A later change of the preference moves only the style variable
      // below.
      di.inject(loadTerminalFontsOnceInjectable)(({ name }) => name === family.get());

      // Logs and other texts of programs are set in it, too.
      autorun(() =>
        cssVar(document.documentElement).set(
          "--font-terminal",
          `"${family.get()}", var(--font-monospace)`,
        ),
      );
    },
  }),
});

export const loadRemainingTerminalFontsInjectable = getInjectable({
  id: "load-remaining-terminal-fonts",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const load = di.inject(loadTerminalFontsOnceInjectable);
      // Their eight files would hold up the first drawing.
      requestIdleCallback(() => load(() => true));
    },
  }),
});
