import { type RefObject, use, useLayoutEffect, useRef } from "react";
import { AnchorContext } from "./anchor-name.ts";
import { showAsPopover } from "./popovers.ts";

/** How long a turn of the wheel scrolls on, in milliseconds. */
const scrollingTime = 500;

/**
 * Bears the name of an anchor in its place, and stays there when the anchor gets another one, as rows of lists do at
 * any time. What is placed beside it would move away under the pointer, and the user would click on something else.
 * It follows the anchor only where the user scrolls or resizes.
 */
export const HeldAnchor = ({
  name,
  of: anchor,
}: {
  readonly name: string;
  readonly of: RefObject<HTMLElement | null>;
}) => {
  const held = useRef<HTMLDivElement>(null);
  const isFurtherAround = use(AnchorContext) !== undefined;

  useLayoutEffect(() => {
    const { current: element } = held;

    if (!element || isFurtherAround) {
      return;
    }

    const place = () => {
      const { left, top, width, height } = anchor.current?.getBoundingClientRect() ?? new DOMRect();
      element.style.cssText = `
        position: fixed; inset: ${top}px auto auto ${left}px; width: ${width}px; height: ${height}px; margin: 0;
        padding: 0; border: 0; background: none; pointer-events: none; anchor-name: ${name}`;
    };

    let lastWheelAt = Number.NEGATIVE_INFINITY;

    const noteWheel = () => {
      lastWheelAt = performance.now();
    };

    // Lists also scroll by themselves, to keep rows in their place.
    const followUser = ({ target }: Event) => {
      const isByUser = performance.now() - lastWheelAt < scrollingTime;

      if (isByUser && target instanceof Node && target.contains(anchor.current)) {
        place();
      }
    };

    place();
    const hide = showAsPopover(element);
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener("wheel", noteWheel, { signal, capture: true, passive: true });
    window.addEventListener("scroll", followUser, { signal, capture: true });
    window.addEventListener("resize", place, { signal });

    return () => {
      listening.abort();
      hide();
    };
  }, [anchor, name, isFurtherAround]);

  return <div ref={held} popover="manual" />;
};
