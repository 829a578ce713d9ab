import { FitAddon } from "@xterm/addon-fit";
import { SearchAddon } from "@xterm/addon-search";
import { SerializeAddon } from "@xterm/addon-serialize";
import { Unicode11Addon } from "@xterm/addon-unicode11";
import { WebLinksAddon } from "@xterm/addon-web-links";
import { type ITerminalOptions, Terminal } from "@xterm/xterm";
import "@xterm/xterm/css/xterm.css";

/** Links of our own that programs write, up to what closes them. */
const ownLinks = /ostrel:\/\/[^\s)\]"'<>]+/i;

const isWebLink = (link: string) => /^https?:/i.test(link);

/** Opens the library's terminal, with what we need of its addons, in an element. */
export const openWidget = (
  element: HTMLElement,
  options: ITerminalOptions,
  openWebLink: (link: string) => void,
  openOtherLink?: (link: string) => void,
) => {
  const terminal = new Terminal({
    allowProposedApi: true,
    // Programs choose their colours for dark terminals.
    minimumContrastRatio: 4.5,
    // Beside the scroll bar's thumb stand the marks of what a search has found. This is also the bar's width.
    overviewRuler: { width: 14 },
    linkHandler: {
      activate: (_, link) => (isWebLink(link) ? openWebLink : openOtherLink)?.(link),
      allowNonHttpProtocols: openOtherLink !== undefined,
    },
    ...options,
  });
  const fit = new FitAddon();
  const search = new SearchAddon();
  const serialize = new SerializeAddon();

  for (const addon of [fit, search, serialize, new Unicode11Addon()]) {
    terminal.loadAddon(addon);
  }

  terminal.loadAddon(new WebLinksAddon((_, link) => openWebLink(link)));

  if (openOtherLink) {
    terminal.loadAddon(new WebLinksAddon((_, link) => openOtherLink(link), { urlRegex: ownLinks }));
  }

  // Characters are as wide as programs take them for.
  terminal.unicode.activeVersion = "11";
  terminal.open(element);

  return { terminal, fit, search, serialize };
};
