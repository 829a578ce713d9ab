import { FitAddon } from "@xterm/addon-fit";
import { SearchAddon } from "@xterm/addon-search";
import { SerializeAddon } from "@xterm/addon-serialize";
import { Unicode11Addon } from "@xterm/addon-unicode11";
import { WebLinksAddon } from "@xterm/addon-web-links";
import { type ITerminalOptions, Terminal } from "@xterm/xterm";
import "@xterm/xterm/css/xterm.css";

/** Opens the library's terminal, with what we need of its addons, in an element. */
export const openWidget = (
  element: HTMLElement,
  options: ITerminalOptions,
  onLink: (link: string) => void,
) => {
  const terminal = new Terminal({
    allowProposedApi: true,
    linkHandler: { activate: (_, link) => onLink(link) },
    ...options,
  });
  const fit = new FitAddon();
  const search = new SearchAddon();
  const serialize = new SerializeAddon();
  const links = new WebLinksAddon((_, link) => onLink(link));

  for (const addon of [fit, search, serialize, links, new Unicode11Addon()]) {
    terminal.loadAddon(addon);
  }

  // As wide as the programs take them for.
  terminal.unicode.activeVersion = "11";
  terminal.open(element);

  return { terminal, fit, search, serialize };
};
