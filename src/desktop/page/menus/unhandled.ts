import type { Release } from "../../events.ts";

/**
 * Hears the events of the window that nobody else took (with `preventDefault`): it comes after all
 * other listeners, and hears also what one of them stopped on its way.
 */
export const onUnhandled = <Type extends keyof WindowEventMap>(
  type: Type,
  listener: (event: WindowEventMap[Type]) => void,
): Release => {
  const hearLast = (event: WindowEventMap[Type]) => {
    if (!event.defaultPrevented) {
      listener(event);
    }
  };

  const hearFirst = (event: WindowEventMap[Type]) => {
    // Behind those who began to listen to the window since the last event.
    window.removeEventListener(type, hearLast);
    window.addEventListener(type, hearLast);

    for (const name of ["stopPropagation", "stopImmediatePropagation"] as const) {
      const stop = event[name].bind(event);

      event[name] = () => {
        stop();
        // The one who stops it may take it a line later.
        queueMicrotask(() => hearLast(event));
      };
    }
  };

  window.addEventListener(type, hearFirst, { capture: true });

  return () => {
    window.removeEventListener(type, hearFirst, { capture: true });
    window.removeEventListener(type, hearLast);
  };
};
