import { type HTMLAttributes, useEffect, useMemo, useRef } from "react";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";

/** Presses of the pointer that no callback is told of. */
const ignoredPresses = new WeakSet<Event>();

export const ignorePress = ({ nativeEvent }: { readonly nativeEvent: Event }): void => {
  ignoredPresses.add(nativeEvent);
};

/**
 * Tells when the pointer is pressed anywhere but on an element that has the returned props, or in what
 * is rendered inside it, wherever that lies in the page:
 *
 *     <Div {...useOnOutsideClick(close)}>
 */
export const useOnOutsideClick = (
  callback: (event: PointerEvent) => void,
): Pick<HTMLAttributes<HTMLElement>, "onPointerDownCapture"> => {
  const latestCallback = useRef(callback);
  latestCallback.current = callback;
  const lastPressInside = useRef<Event>(undefined);

  useEffect(() => {
    const stop = addWindowEventListener("pointerdown", (event) => {
      if (event !== lastPressInside.current && !ignoredPresses.has(event)) {
        latestCallback.current(event);
      }
    });

    return () => {
      stop();
    };
  }, []);

  return useMemo(
    () => ({
      onPointerDownCapture: ({ nativeEvent }) => {
        lastPressInside.current = nativeEvent;
      },
    }),
    [],
  );
};
