import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";

/** What users see of terminals and editors, whose libraries read the keyboard in a hidden field inside. */
const aroundHiddenFields = ".xterm, .monaco-editor";

/**
 * Lets the middle button paste the selected text only into what it points at. On Linux, browsers paste it
 * wherever the focus is as the button is released: into a shell, when it closes a tab.
 */
export const pastingAtPointer = getTemporalStartableStoppable({
  id: "paste-at-pointer",
  getStartAndGetStopper: () => () => {
    const listening = new AbortController();

    window.addEventListener(
      "mouseup",
      (event) => {
        const focused = document.activeElement;
        const field = focused?.closest(aroundHiddenFields) ?? focused;

        if (event.button === 1 && !field?.contains(event.target as Node)) {
          event.preventDefault();
        }
      },
      { capture: true, signal: listening.signal },
    );

    return () => listening.abort();
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
