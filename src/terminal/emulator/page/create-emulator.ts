/*
 * Connects a terminal on the page to a shell's transport. Output arrives as `data`, is written to
 * the widget and is reported back as drawn; keys and pasted text leave through `onData` as input,
 * or are held until the first `ready`. The element is moved between a holding place in the page
 * and the views that show it, so the terminal keeps its contents while it is hidden. Only in a
 * view is it fitted, and each change of its columns or rows is sent to the shell.
 */
import { provide } from "#core/container/injectable.ts";
import {
  copyToClipboardInjectionToken,
  openLinkInBrowserInjectionToken,
  readClipboardTextInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { addElementEventListener } from "#core/utilities/page/event-listeners.ts";
import { debouncePromiseFor } from "#core/utilities/promises/debounce.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { terminalCopyOnSelectInjectable } from "#settings/user-preferences/contracts.ts";
import { TerminalChannels } from "#terminal/frames/contracts.ts";
import { createEmulatorInjectionToken, type Emulator } from "../contracts.ts";
import { terminalLookInjectable } from "./look.ts";

/** In milliseconds: sizes change in bursts. */
const pauseBeforeFit = 250;

/** How many lines that have left the screen stay. */
const scrollback = 10_000;

/** A key sequence among them could end what shells take for pasted, and what follows would run by itself. */
const controlCharacters = /[^\P{Cc}\t\r\n]/gu;

/** How often the shell learns what was drawn, in characters. */
const drawnAtOnce = 50_000;

/**
 * These dependencies are shared by the terminals that the returned function makes. What belongs to
 * one terminal, such as text typed ahead, lives inside that function.
 */
export const createEmulatorInjectable = provide(createEmulatorInjectionToken, (di) => {
  const look = di.inject(terminalLookInjectable);
  const copiesOnSelect = di.inject(terminalCopyOnSelectInjectable);
  const isMac = di.inject(isMacInjectable);
  const logInfo = di.inject(logInfoInjectionToken);
  const copyToClipboard = di.inject(copyToClipboardInjectionToken);
  const readClipboardText = di.inject(readClipboardTextInjectionToken);
  const openLink = di.inject(openLinkInBrowserInjectionToken);
  const debounce = debouncePromiseFor(di.inject(setControlledTimeoutInjectionToken));

  return async ({
    transport,
    size,
    hasCommandsWaiting,
    onKey,
    onPaste,
    onLink,
  }): Promise<Emulator> => {
    // The widget is loaded when a terminal is asked for, not along with this module. Later calls
    // get the module that is already loaded.
    const { openWidget } = await import("./terminal-widget.ts");
    // What no view shows stands in the page all the same: nowhere else could it measure its font.
    const holdingElement = expectDefined(document.getElementById("terminal-init"));
    const element = document.createElement("div");
    element.className = "TerminalEmulator";
    holdingElement.append(element);

    // Without a given `size`, nothing is spread here and the library's own columns and rows hold
    // until a fit.
    const { terminal, fit, search, serialize } = openWidget(
      element,
      { ...look.getOptions(), ...size, cursorBlink: true, cursorStyle: "bar", scrollback },
      (link) => void openLink(link),
      onLink,
    );

    // A terminal in the holding element or without any area keeps its columns and rows. Fitting it
    // there would wrap its lines anew and send the shell a size that nobody sees.
    const fitNow = () => {
      const { clientWidth, clientHeight, parentElement } = element;

      if (parentElement !== holdingElement && clientWidth > 0 && clientHeight > 0) {
        fit.fit();
      }
    };
    // Where the element stands is looked at when the pause is over, so a terminal detached in the
    // meantime is not fitted.
    const fitLater = debounce(fitNow, pauseBeforeFit);
    const sizes = new ResizeObserver(() => void fitLater());

    const sendSize = () => transport.sendTerminalSize({ cols: terminal.cols, rows: terminal.rows });

    // A selection of nothing but white space is empty once trimmed and leaves the clipboard as it
    // was.
    const copySelection = () => {
      const selection = terminal.getSelection().trim();

      if (selection) {
        copyToClipboard(selection);
      }
    };

    // Text from the clipboard, from paste events and from callers all passes through here.
    // `onPaste` comes first, because the library's `paste` hands the text to `onData`, which may
    // send it at once. Empty text does neither.
    const paste = (text: string) => {
      if (text) {
        onPaste?.();
        // The pattern matches control characters other than tab, carriage return and line feed: an
        // escape before `[201~` goes, and the five visible characters stay.
        terminal.paste(text.replace(controlCharacters, ""));
      }
    };

    // A failed read is logged and ends here, since the right click does not wait for the result.
    const pasteFromClipboard = async () => {
      try {
        paste(await readClipboardText());
      } catch (error) {
        logInfo("[TERMINAL]: failed to read the clipboard for pasting", error);
      }
    };

    const pasteInsteadOfLibrary = (event: ClipboardEvent) => {
      event.preventDefault();
      event.stopPropagation();
      paste(event.clipboardData?.getData("text/plain") ?? "");
    };
    // Capturing on the outer element comes before the library's listeners inside it. Together with
    // `stopPropagation` this keeps the library from pasting the unfiltered text itself.
    element.addEventListener("paste", pasteInsteadOfLibrary, { capture: true });

    // Returning false keeps a key from the library and so from the shell. Releases arrive here as
    // well as presses, which is why copying and clearing ask for `keydown`.
    terminal.attachCustomKeyEventHandler((event) => {
      const { ctrlKey, metaKey, shiftKey, type } = event;
      const key = event.key.toLowerCase();

      // By Control and F6, those without a mouse leave the terminal.
      if (onKey?.(event) || (ctrlKey && event.code === "F6")) {
        return false;
      }

      // Control and C without Shift or a selection falls through to the shell as its interrupt.
      // With a selection it copies instead.
      if (ctrlKey && key === "c" && (shiftKey || terminal.hasSelection())) {
        // The page itself copies what is selected, but knows only the short form.
        if (shiftKey && type === "keydown") {
          event.preventDefault();
          copySelection();
        }

        return false;
      }

      // The page's own action for this key is held back, but the shell still gets it.
      if (ctrlKey && key === "w") {
        event.preventDefault();
      }

      if (isMac && metaKey && key === "k" && type === "keydown") {
        terminal.clear();
      }

      return true;
    });

    // Turns true at the first `ready` and stays so. From then on, what is typed while the
    // transport is not ready is dropped, not held.
    let hasBegun = false;
    let isDisposed = false;
    let drawn = 0;
    // A command without its beginning would be another one.
    let typedAhead = "";

    // The callback runs once the library has worked through the data, so the count covers what was
    // processed, not merely received. Two pieces of 30,000 characters give one message with
    // 60,000, and counting starts again at zero.
    const write = (data: string) =>
      terminal.write(data, () => {
        drawn += data.length;

        if (drawn >= drawnAtOnce) {
          transport.sendMessage({ type: TerminalChannels.DRAWN, data: drawn });
          drawn = 0;
        }
      });

    const dispose = disposer(
      terminal,
      terminal.onData((data) => {
        if (transport.isReady.get()) {
          transport.sendMessage({ type: TerminalChannels.STDIN, data });
        } else if (!hasBegun) {
          typedAhead += data;
        }
      }),
      terminal.onResize(sendSize),
      terminal.onSelectionChange(() => {
        if (copiesOnSelect.get()) {
          copySelection();
        }
      }),
      addElementEventListener(element, "contextmenu", (event) => {
        // Without copying on selection, a right click keeps its usual effect.
        if (copiesOnSelect.get()) {
          event.preventDefault();
          void pasteFromClipboard();
        }
      }),
      transport.on("data", write),
      transport.on("ready", () => {
        // A shell may have started with another size.
        sendSize();

        if (!hasBegun) {
          // Set whether or not the held text is sent below, so that text gets one chance only: if
          // the transport is not ready or commands are waiting, it is never sent.
          hasBegun = true;
          // In its turn, since what was written may not be drawn yet.
          terminal.write("\x1bc");

          // A shell that has ended shows what it had written, and the next one is not to get it.
          if (typedAhead && transport.isReady.get() && !hasCommandsWaiting?.()) {
            transport.sendMessage({ type: TerminalChannels.STDIN, data: typedAhead });
          }
        }
      }),
      look.follow(terminal, element, { onResize: () => void fitLater() }),
      () => sizes.disconnect(),
      () => element.remove(),
      () => {
        isDisposed = true;
      },
    );

    return {
      element,
      // Goes past the counting `write`, since the shell must not be told of text that it did not
      // send.
      write: (text) => terminal.write(text),
      paste,
      // Appending moves the element out of its former place. The first fit does not wait for the
      // pause, so the terminal appears in its new size at once.
      attachTo: (container) => {
        container.append(element);
        sizes.observe(container);
        fitNow();
      },
      detach: () => {
        sizes.disconnect();

        // After disposal the element has been removed, and a late `detach` must not put it back
        // into the page.
        if (!isDisposed) {
          holdingElement.append(element);
        }
      },
      focus: () => terminal.focus(),
      blur: () => terminal.blur(),
      fit: () => void fitLater(),
      // The columns and rows go along because the text comes out right only in a terminal of the
      // same size.
      getScreen: (lines) => ({
        data: serialize.serialize({ scrollback: lines }),
        cols: terminal.cols,
        rows: terminal.rows,
      }),
      onScreenChange: (listener) =>
        disposer(terminal.onWriteParsed(listener), terminal.onResize(listener)),
      findNext: (text, options) => search.findNext(text, options),
      findPrevious: (text, options) => search.findPrevious(text, options),
      onDidChangeResults: (listener) => {
        // Turns the library's disposable into a plain function, which the toolbar can hand back
        // from its effect.
        const listening = search.onDidChangeResults(listener);

        return () => listening.dispose();
      },
      clearSearchDecorations: () => search.clearDecorations(),
      dispose,
    };
  };
});
