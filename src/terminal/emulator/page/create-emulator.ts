import { autorun } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import {
  copyToClipboardInjectionToken,
  openLinkInBrowserInjectionToken,
  readClipboardTextInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { cssVar } from "#core/utilities/page/css-var.ts";
import {
  addElementEventListener,
  addWindowEventListener,
} from "#core/utilities/page/event-listeners.ts";
import { debouncePromiseFor } from "#core/utilities/promises/debounce.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { xtermColorThemeInjectable } from "#settings/themes/contracts.ts";
import {
  terminalCopyOnSelectInjectable,
  terminalFontFamilyInjectable,
  terminalFontSizeInjectable,
} from "#settings/user-preferences/contracts.ts";
import { createEmulatorInjectionToken, type Emulator } from "../contracts.ts";

/** In milliseconds: sizes change in bursts. */
const pause = 250;

export const createEmulatorInjectable = getInjectable({
  id: "create-emulator",
  injectionToken: createEmulatorInjectionToken,
  instantiate: (di) => {
    const fontSize = di.inject(terminalFontSizeInjectable);
    const fontFamily = di.inject(terminalFontFamilyInjectable);
    const copiesOnSelect = di.inject(terminalCopyOnSelectInjectable);
    const colors = di.inject(xtermColorThemeInjectable);
    const isMac = di.inject(isMacInjectable);
    const logInfo = di.inject(logInfoInjectionToken);
    const copyToClipboard = di.inject(copyToClipboardInjectionToken);
    const readClipboardText = di.inject(readClipboardTextInjectionToken);
    const openLink = di.inject(openLinkInBrowserInjectionToken);
    const debounce = debouncePromiseFor(di.inject(setControlledTimeoutInjectionToken));

    return async ({ size, onInput, onResize, onKey }): Promise<Emulator> => {
      const { openWidget } = await import("./terminal-widget.ts");
      // What no view shows stands in the page all the same, since it can't measure its font elsewhere.
      const holdingElement = expectDefined(document.getElementById("terminal-init"));
      const element = document.createElement("div");
      element.className = "TerminalEmulator";
      holdingElement.append(element);

      const { terminal, fit, search, serialize } = openWidget(
        element,
        {
          ...size,
          cursorBlink: true,
          cursorStyle: "bar",
          fontSize: fontSize.get(),
          fontFamily: fontFamily.get(),
          theme: colors.get(),
          scrollback: 10_000,
        },
        (link) => void openLink(link),
      );

      const hasRoom = () =>
        element.parentElement !== holdingElement &&
        element.clientWidth > 0 &&
        element.clientHeight > 0;

      const fitNow = () => {
        if (hasRoom()) {
          fit.fit();
        }
      };
      const fitLazy = debounce(fitNow, pause);

      const copySelection = () => {
        const selection = terminal.getSelection().trim();

        if (selection) {
          copyToClipboard(selection);
        }
      };

      terminal.attachCustomKeyEventHandler((event) => {
        if (onKey?.(event)) {
          return false;
        }

        const key = event.key.toLowerCase();

        if (event.ctrlKey && key === "c") {
          if (event.shiftKey && event.type === "keydown") {
            event.preventDefault();
            copySelection();
          }

          // The page copies what is selected, and the program goes on.
          return !(event.shiftKey || terminal.hasSelection());
        }

        if (event.ctrlKey && key === "w") {
          event.preventDefault();
        }

        if (isMac && event.metaKey && key === "k" && event.type === "keydown") {
          terminal.clear();
        }

        return true;
      });

      const pasteFromClipboard = async () => {
        try {
          const text = await readClipboardText();

          if (text) {
            terminal.paste(text);
          }
        } catch (error) {
          logInfo("[TERMINAL]: failed to read the clipboard for pasting", error);
        }
      };

      const sizes = new ResizeObserver(() => void fitLazy());

      const dispose = disposer(
        terminal,
        terminal.onData(onInput),
        terminal.onResize(onResize),
        terminal.onSelectionChange(() => {
          if (copiesOnSelect.get()) {
            copySelection();
          }
        }),
        addElementEventListener(element, "contextmenu", (event) => {
          if (copiesOnSelect.get()) {
            event.preventDefault();
            void pasteFromClipboard();
          }
        }),
        addWindowEventListener("resize", () => void fitLazy()),
        autorun(() => {
          const theme = colors.get();
          terminal.options.theme = theme;
          element.style.backgroundColor = theme.background;
        }),
        autorun(() => {
          logInfo(`[TERMINAL]: set fontSize to ${fontSize.get()}`);
          terminal.options.fontSize = fontSize.get();
          void fitLazy();
        }),
        autorun(() => {
          logInfo(`[TERMINAL]: set fontFamily to ${fontFamily.get()}`);
          terminal.options.fontFamily = `${fontFamily.get()}, monospace`;
          cssVar(document.documentElement).set("--font-terminal", fontFamily.get());
          void fitLazy();
        }),
        () => sizes.disconnect(),
        () => element.remove(),
      );

      return {
        write: (text, onDrawn) => terminal.write(text, onDrawn),
        paste: (text) => terminal.paste(text),
        // In its turn, since what was written may not be drawn yet.
        reset: () => terminal.write("\x1bc"),
        attachTo: (container) => {
          container.append(element);
          sizes.observe(container);
          fitNow();
        },
        detach: () => {
          sizes.disconnect();
          holdingElement.append(element);
        },
        focus: () => terminal.focus(),
        fit: () => void fitLazy(),
        getSize: () => ({ cols: terminal.cols, rows: terminal.rows }),
        getScreen: (scrollback) => ({
          data: serialize.serialize({ scrollback }),
          cols: terminal.cols,
          rows: terminal.rows,
        }),
        findNext: (text, options) => search.findNext(text, options),
        findPrevious: (text, options) => search.findPrevious(text, options),
        onDidChangeResults: (listener) => {
          const listening = search.onDidChangeResults(listener);

          return () => listening.dispose();
        },
        clearSearchDecorations: () => search.clearDecorations(),
        dispose,
      };
    };
  },
});
