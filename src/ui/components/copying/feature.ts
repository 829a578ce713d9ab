/*
 * Provides the copy hook: the returned function writes the text to the clipboard and raises a
 * counter, and the flag is true until a timer sets the counter back to zero.
 */
import { useEffect, useState } from "react";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { useCopyInjectionToken } from "./contracts.ts";

/** How long the user is told of it, in milliseconds. */
const shownFor = 2_000;

const useCopyInjectable = provide(useCopyInjectionToken, (di) => {
  const copyToClipboard = di.inject(copyToClipboardInjectionToken);

  return (getText) => {
    // A count and not a flag, so that copying again restarts the timer: copies at 0 and 1.5
    // seconds are shown until 3.5.
    const [copies, setCopies] = useState(0);

    useEffect(() => {
      if (copies > 0) {
        const timer = setTimeout(() => setCopies(0), shownFor);

        return () => clearTimeout(timer);
      }
    }, [copies]);

    return [
      copies > 0,
      () => {
        copyToClipboard(getText());
        setCopies(copies + 1);
      },
    ];
  };
});

export const useCopyFeature = getFeature({
  id: "use-copy",
  register: (di) => di.register(useCopyInjectable),
});
