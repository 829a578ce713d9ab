/*
 * Shows a floating card beside a navigator row while the pointer rests on the row or on the card
 * itself. HoverCard finds its row from a hidden span and turns pointer events into delayed changes
 * of its open state, while Layer draws the card and reports when the pointer enters or leaves it.
 * Both work on one shared timer, so the latest movement replaces whatever was pending.
 */
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { showAsPopover } from "#ui/elements/anchors/popovers.ts";
import { useFloating } from "#ui/elements/floating.ts";

const openingDelay = 600;
/**
 * Gives the pointer time to cross from the row to the card: entering the card within these 250 ms
 * cancels the closing.
 */
const closingDelay = 250;

const Layer = ({
  reference,
  keepOpen,
  leave,
  children,
}: {
  readonly reference: Element;
  readonly keepOpen: () => void;
  readonly leave: () => void;
  readonly children: ReactNode;
}) => {
  const layer = useRef<HTMLDivElement>(null);
  const { refs, floatingStyles } = useFloating("right-start", reference);

  // A layout effect runs once the element is in the document and before the browser paints, so the
  // card isn't first seen outside its popover state. What showAsPopover returns becomes the
  // effect's cleanup.
  useLayoutEffect(() => showAsPopover(layer.current), []);

  // React events bubble through a portal to the component's React ancestors, so without
  // stopPropagation a click in the card would also count as one on the row.
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: what it does can all be reached by the keyboard, in the row's menu
    // biome-ignore lint/a11y/useKeyWithClickEvents: it keeps clicks from the row, and does nothing else with them
    <div
      ref={(element) => {
        layer.current = element;
        refs.setFloating(element);
      }}
      popover="manual"
      style={{
        ...floatingStyles,
        right: "auto",
        bottom: "auto",
        margin: 0,
        padding: 0,
        border: 0,
        background: "none",
        color: "inherit",
        overflow: "visible",
      }}
      onPointerEnter={keepOpen}
      onPointerLeave={leave}
      onClick={(event) => event.stopPropagation()}
    >
      {children}
    </div>,
    document.body,
  );
};

/** Opens beside the row that it is in, once the pointer rests there. */
export const HoverCard = ({
  children,
}: {
  readonly children: (close: () => void) => ReactNode;
}) => {
  const anchor = useRef<HTMLSpanElement>(null);
  const timer = useRef<number>(undefined);
  const [reference, setReference] = useState<Element | null>(null);
  const [isOpen, setIsOpen] = useState(false);

  // At most one change is pending. Leaving the row after 400 ms cancels the opening due at 600 ms,
  // and the closing that follows finds the card already closed.
  const setOpenAfter = (open: boolean, delay: number) => {
    window.clearTimeout(timer.current);
    timer.current = window.setTimeout(() => setIsOpen(open), delay);
  };

  const close = () => {
    window.clearTimeout(timer.current);
    setIsOpen(false);
  };

  // The listeners sit on the row, an element that this component doesn't render, so they have to
  // be removed by hand: one abort drops them all. Clearing the timer keeps a pending change from
  // firing after unmount.
  useEffect(() => {
    const row = anchor.current?.closest('[role="treeitem"]') ?? anchor.current?.parentElement;
    setReference(row ?? null);
    const listening = new AbortController();
    const { signal } = listening;
    row?.addEventListener("pointerenter", () => setOpenAfter(true, openingDelay), { signal });
    row?.addEventListener("pointerleave", () => setOpenAfter(false, closingDelay), { signal });

    // It would cover the menu that they open.
    for (const event of ["click", "contextmenu", "keydown"]) {
      row?.addEventListener(event, close, { signal });
    }

    return () => {
      listening.abort();
      window.clearTimeout(timer.current);
    };
  }, []);

  // The span only marks the place in the row. Its being hidden doesn't hide the card, which the
  // portal puts in the body.
  return (
    <span ref={anchor} hidden>
      {isOpen && reference && (
        <Layer
          reference={reference}
          keepOpen={() => window.clearTimeout(timer.current)}
          leave={() => setOpenAfter(false, closingDelay)}
        >
          {children(close)}
        </Layer>
      )}
    </span>
  );
};
