/*
 * Makes the terminal fill its container and cut off what overflows, and keeps the viewport clear
 * so that the element's own background shows through.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

export const emulatorStylesheet = asStylesheet({
  id: "terminal/emulator",
  css: `
.TerminalEmulator {
  width: 100%;
  height: 100%;
  overflow: hidden;

  /* Here its padding counts when the terminal takes on the size of its container. */
  > .xterm { box-sizing: border-box; height: 100%; padding: 8px 0 0 12px; }
  > .xterm > .xterm-viewport { background: none; }
}
`,
});
