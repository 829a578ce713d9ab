import { pageKeyEvent } from "../connection/addresses.ts";

/** The key of the page's connection. Whoever listens first has it for itself. */
export const receivePageKey = (): Promise<string> =>
  new Promise((resolve) => {
    addEventListener(
      pageKeyEvent,
      (event) => {
        event.stopImmediatePropagation();
        resolve((event as CustomEvent<string>).detail);
      },
      { once: true },
    );
  });

/** Gives it to the next who listens. */
export const passOnPageKey = (key: string): void => {
  dispatchEvent(new CustomEvent(pageKeyEvent, { detail: key }));
};
