/*
 * Keeps the text of terminal screens for the session, so that a page that is loaded again can show
 * them. While a terminal is kept, its visible screen is stored now and then as it changes; before
 * the page unloads, a longer version with scrollback takes its place under the same key. `take`
 * hands a stored screen out and removes it.
 */
import { throttle } from "es-toolkit";
import { handOverBeforeUnloadInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { keepSessionText, readSessionText } from "#core/utilities/page/session-texts.ts";
import { type Emulator, terminalScreensInjectionToken } from "../contracts.ts";

/** How many lines that have left the screen are there again. */
const storedScrollback = 1_000;

/** A page that crashes has no time to store anything. So the screen itself is kept from time to time. */
const pauseBetweenStoring = 5_000;

const getKey = (terminalId: string) => `${terminalId}:screen`;

const store = (terminalId: string, emulator: Emulator, scrollback: number) =>
  keepSessionText(getKey(terminalId), emulator.getScreen(scrollback).data);

const forget = (terminalId: string) => keepSessionText(getKey(terminalId), undefined);

/**
 * Shared by the two injectables below: one fills and empties it, the other goes through it before
 * the page unloads.
 */
export const keptTerminalsInjectable = make("kept-terminals", () => new Map<string, Emulator>());

export const terminalScreensInjectable = getInjectable({
  id: "terminal-screens",
  injectionToken: terminalScreensInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const kept = di.inject(keptTerminalsInjectable);

    return {
      // Reading comes before forgetting, so a screen is handed out once and not shown again by a
      // later `take`.
      take: (terminalId) => {
        const screen = readSessionText(getKey(terminalId));
        forget(terminalId);

        return screen;
      },

      keep: (terminalId, emulator) => {
        // The first change is stored at once and later ones at most every five seconds, the last
        // of a burst included. Leaving out the scrollback keeps this frequent work small.
        const storeNow = throttle(() => store(terminalId, emulator, 0), pauseBetweenStoring);
        const stopListening = emulator.onScreenChange(storeNow);
        kept.set(terminalId, emulator);

        // Listening and the pending store end before the text is forgotten. Otherwise a delayed
        // store could bring back the screen of a terminal that is gone.
        return () => {
          stopListening();
          storeNow.cancel();
          kept.delete(terminalId);
          forget(terminalId);
        };
      },
    };
  },
});

export const storeScreensBeforeUnloadInjectable = getInjectable({
  id: "store-terminal-screens-before-unload",
  injectionToken: handOverBeforeUnloadInjectionToken,
  instantiate: (di) => () => {
    for (const [terminalId, emulator] of di.inject(keptTerminalsInjectable)) {
      store(terminalId, emulator, storedScrollback);
    }
  },
});
