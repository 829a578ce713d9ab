import { type RefObject, useEffect, useRef } from "react";

type Size = { readonly width: number; readonly height: number };

/** Tells the size of an element's content, at first and whenever it changes. */
export const useResizeObserver = (
  element: RefObject<Element | null>,
  onResize: (size: Size) => void,
): void => {
  const latest = useRef(onResize);
  latest.current = onResize;

  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && latest.current(entry.contentRect));

    if (element.current) {
      observer.observe(element.current);
    }

    return () => observer.disconnect();
  }, [element]);
};
