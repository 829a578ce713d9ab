import { type PageState, pageStateMessage } from "../connection/page-messages.ts";
import type { Peer } from "../connection/peer.ts";

/** No event tells that a window was moved, so the page looks: often only while the user may be moving it. */
const pauses = { whileMoved: 250, otherwise: 2_000 };

/** Who moves a window is in it, but points beside the page. */
const mayBeMoved = () => document.hasFocus() && !document.documentElement.matches(":hover");

const darkScheme = matchMedia("(prefers-color-scheme: dark)");

const readPageState = (): PageState => ({
  title: document.title,
  isFocused: document.hasFocus(),
  placement: [screenX, screenY, outerWidth, outerHeight, document.visibilityState].join(),
  isDark: darkScheme.matches,
});

/** Keeps main told of what only the page sees of its window. */
export const tellPageState = (main: Peer) => {
  let told = "";
  let timer: ReturnType<typeof setTimeout> | undefined;

  const look = () => {
    clearTimeout(timer);
    timer = setTimeout(look, mayBeMoved() ? pauses.whileMoved : pauses.otherwise);
    const state = readPageState();
    const text = JSON.stringify(state);

    if (text !== told) {
      told = text;
      main.send(pageStateMessage, state);
    }
  };

  for (const name of ["focus", "blur", "resize"]) {
    addEventListener(name, look);
  }

  document.addEventListener("visibilitychange", look);
  document.documentElement.addEventListener("pointerleave", look);
  darkScheme.addEventListener("change", look);
  new MutationObserver(look).observe(document.head, {
    childList: true,
    characterData: true,
    subtree: true,
  });
  look();
};
