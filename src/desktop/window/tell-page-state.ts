import { type PageState, pageStateMessage } from "../connection/page-messages.ts";
import type { Peer } from "../connection/peer.ts";
import { readZoomFactor } from "./zoom-factor.ts";

/** No event tells that a window was moved or a title changed, so the page looks this often. */
const lookEvery = 250;

const darkScheme = matchMedia("(prefers-color-scheme: dark)");

const readPageState = (): PageState => ({
  title: document.title,
  isFocused: document.hasFocus(),
  zoomFactor: readZoomFactor(),
  placement: [screenX, screenY, outerWidth, outerHeight, document.visibilityState].join(),
  isDark: darkScheme.matches,
  isOnline: navigator.onLine,
});

/** Keeps main told of what only the page sees of its window. */
export const tellPageState = (main: Peer) => {
  let told = "";

  const tell = () => {
    const state = readPageState();
    const text = JSON.stringify(state);

    if (text !== told) {
      told = text;
      main.send(pageStateMessage, state);
    }
  };

  for (const name of ["focus", "blur", "resize", "online", "offline"]) {
    addEventListener(name, tell);
  }

  darkScheme.addEventListener("change", tell);
  setInterval(tell, lookEvery);
  tell();
};
