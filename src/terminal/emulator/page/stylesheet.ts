import { asStylesheet } from "#core/stylesheets/contracts.ts";

export const emulatorStylesheet = asStylesheet({
  id: "terminal/emulator",
  css: `
.TerminalEmulator {
  box-sizing: border-box;
  width: 100%;
  height: 100%;
  padding: 8px 0 0 12px;

  > .xterm { height: 100%; }
  > .xterm > .xterm-viewport { background: none; }
}
`,
});
