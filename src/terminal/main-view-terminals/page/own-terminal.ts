/*
 * Declares a terminal kind named "own" and a palette command that opens it. Its startup gives a
 * title and no reuse key, so opening it again makes another tab instead of focusing an earlier
 * one.
 */
import { getCommandInjectableBunch } from "#catalog/command-palette/contracts.ts";
import { getTerminalKind } from "#terminal/general-terminals/contracts.ts";
import { getTerminalInjectableBunch } from "#terminal/general-terminals/declaring/contracts.ts";

/** The user's shell, for nothing in particular. */
export const ownTerminal = getTerminalInjectableBunch({
  kind: getTerminalKind()("own"),
  startup: { instantiate: () => () => () => ({ title: "Terminal" }) },
});

export const openTerminalCommand = getCommandInjectableBunch({
  id: "open-terminal-command",
  title: "Terminal: Open",
  action: { instantiate: (di) => () => di.inject(ownTerminal.openTerminal)() },
});
