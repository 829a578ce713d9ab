import { createContext, type RefObject, use, useId, useLayoutEffect, useRef } from "react";

/** The name of the nearest anchor around. */
export const AnchorContext = createContext<string | undefined>(undefined);

/** A name of its own for a component, as CSS takes it. */
export const useAnchorName = (): string => `--anchor-${useId().replace(/[^a-z0-9]/gi, "")}`;

let lastOwnName = 0;

/**
 * The anchor that something beside an element is placed against: the anchor around the element, or else the
 * element itself, which bears a name only while it is needed.
 */
export const useAnchorNameFor = (
  element: RefObject<HTMLElement | null>,
  isNeeded: boolean,
): string | undefined => {
  const enclosing = use(AnchorContext);
  const ownName = useRef<string>(undefined);
  const needsOwnName = isNeeded && !enclosing;

  if (needsOwnName) {
    ownName.current ??= `--anchor-own-${++lastOwnName}`;
  }

  useLayoutEffect(() => {
    const node = element.current;

    if (!needsOwnName || !node || !ownName.current) {
      return;
    }

    node.style.setProperty("--anchor-name", ownName.current);

    return () => {
      node.style.removeProperty("--anchor-name");

      if (!node.getAttribute("style")) {
        node.removeAttribute("style");
      }
    };
  }, [element, needsOwnName]);

  return enclosing ?? ownName.current;
};
