import { useLayoutEffect, useState } from "react";

/** Gives the focus back to who had it before the component was there, unless it has gone elsewhere. */
export const useReturnFocus = (): void => {
  // Read while rendering: what is rendered inside may take the focus before any effect runs.
  const [before] = useState(() => document.activeElement);

  useLayoutEffect(
    () => () => {
      // The element that has the focus is only now being taken out of the page.
      queueMicrotask(() => {
        if (before instanceof HTMLElement && document.activeElement === document.body) {
          before.focus();
        }
      });
    },
    [before],
  );
};
