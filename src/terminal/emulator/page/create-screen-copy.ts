/*
 * Shows a copy of another terminal's screen in a container, without input or scrollback and with a
 * font size of its own. Each `show` replaces the whole picture with the text, columns and rows
 * that it is given, so calls don't build on one another.
 */
import { provide } from "#core/container/injectable.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createScreenCopyInjectionToken } from "../contracts.ts";
import { terminalLookInjectable } from "./look.ts";

export const createScreenCopyInjectable = provide(createScreenCopyInjectionToken, (di) => {
  const look = di.inject(terminalLookInjectable);

  return async (container, { fontSize }) => {
    const { openWidget } = await import("./terminal-widget.ts");
    const element = document.createElement("div");
    element.className = "TerminalScreenCopy";
    container.append(element);

    const { terminal } = openWidget(
      element,
      { ...look.getOptions(), fontSize, disableStdin: true, cursorBlink: false, scrollback: 0 },
      noop,
    );

    return {
      element,
      show: ({ data, cols, rows }) => {
        // The size comes before the text, or long lines would wrap at the old width.
        if (terminal.cols !== cols || terminal.rows !== rows) {
          terminal.resize(cols, rows);
        }

        // The reset in front clears the former picture in the same write.
        terminal.write(`\x1bc${data}`);
      },
      dispose: disposer(
        terminal,
        look.follow(terminal, element, { onResize: noop, hasOwnFontSize: true }),
        () => element.remove(),
      ),
    };
  };
});
