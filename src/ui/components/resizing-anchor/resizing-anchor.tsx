/*
 * Puts a strip over one edge of a pane and turns dragging it into new extents for the owner of the
 * pane. A press notes where the drag starts, each move works out an extent from that start and
 * hands it to `onDrag`, and losing the pointer capture ends the drag. No extent is kept here: it
 * is read through `getCurrentExtent`, so the pane moves only if the owner stores what `onDrag`
 * gives.
 */
import { clamp } from "es-toolkit";
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { noop } from "#core/utilities/values/defined.ts";

/** Whether a width or a height changes. */
export const ResizeDirection = { HORIZONTAL: "horizontal", VERTICAL: "vertical" } as const;

/** The edge of the pane: the left or top one, or the right or bottom one. */
export const ResizeSide = { LEADING: "leading", TRAILING: "trailing" } as const;

/** Where the pane grows to. */
export const ResizeGrowthDirection = {
  TOP_TO_BOTTOM: 1,
  BOTTOM_TO_TOP: -1,
  LEFT_TO_RIGHT: 1,
  RIGHT_TO_LEFT: -1,
} as const;

type ValueOf<Names> = Names[keyof Names];

export type ResizingAnchorProps = {
  readonly direction: ValueOf<typeof ResizeDirection>;
  readonly placement?: ValueOf<typeof ResizeSide>;
  /**
   * The sign that a pointer movement is multiplied by. With -1, moving the pointer from 500 to 480
   * makes the pane 20 pixels larger; with 1 it makes it 20 smaller.
   */
  readonly growthDirection?: ValueOf<typeof ResizeGrowthDirection>;
  /** How wide or high the pane is, in pixels. */
  readonly getCurrentExtent: (() => number) | Reactive<number>;
  readonly minExtent?: number;
  readonly maxExtent?: number;
  readonly onStart?: () => void;
  /** Given each new extent, within the limits. */
  readonly onDrag?: (extent: number) => void;
  readonly onEnd?: () => void;
  /** The user drags the pane above or below a limit. */
  readonly onMinExtentExceed?: () => void;
  readonly onMinExtentSucceed?: () => void;
  readonly onMaxExtentExceed?: () => void;
  readonly onMaxExtentSubceed?: () => void;
  readonly onDoubleClick?: (event: MouseEvent) => void;
  /** The mouse buttons that have to be pressed, as `MouseEvent.buttons`. */
  readonly onlyButtons?: number;
  /**
   * Only sets a class, by which the stylesheet hides the anchor, so that there is nothing to
   * press.
   */
  readonly disabled?: boolean;
};

/**
 * The edge of a pane that the user drags to resize it. The pane is positioned, and keeps the extent itself:
 *
 *     <ResizingAnchor
 *       direction={ResizeDirection.HORIZONTAL}
 *       placement={ResizeSide.TRAILING}
 *       growthDirection={ResizeGrowthDirection.LEFT_TO_RIGHT}
 *       getCurrentExtent={width}
 *       minExtent={200}
 *       onDrag={setWidth}
 *     />
 */
export const ResizingAnchor = ({
  direction,
  placement = ResizeSide.LEADING,
  growthDirection = ResizeGrowthDirection.RIGHT_TO_LEFT,
  getCurrentExtent,
  minExtent = 0,
  maxExtent = Number.POSITIVE_INFINITY,
  onStart = noop,
  onDrag = noop,
  onEnd = noop,
  onMinExtentExceed = noop,
  onMinExtentSucceed = noop,
  onMaxExtentExceed = noop,
  onMaxExtentSubceed = noop,
  onDoubleClick = noop,
  onlyButtons,
  disabled = false,
}: ResizingAnchorProps) => {
  const [isDragged, setIsDragged] = useState(false);
  const start = useRef({ position: 0, extent: 0 });
  // The lower limit wins if the two contradict each other: with a minimum of 200 and a maximum of
  // 100, both ends of the range are 200.
  const largest = Math.max(minExtent, maxExtent);

  const getExtent = () =>
    typeof getCurrentExtent === "function" ? getCurrentExtent() : getCurrentExtent.get();
  const getPosition = ({ clientX, clientY }: PointerEvent) =>
    direction === "horizontal" ? clientX : clientY;

  // Brings an extent that starts outside the limits back into them. It runs once after mounting,
  // so limits that change later take effect with the next drag.
  useEffect(() => {
    const extent = getExtent();

    if (extent !== clamp(extent, minExtent, largest)) {
      onDrag(clamp(extent, minExtent, largest));
    }
  }, []);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: no key resizes a pane
    <div
      className={cssNames("ResizingAnchor", direction, placement, {
        disabled,
        resizing: isDragged,
      })}
      onDoubleClick={onDoubleClick}
      onPointerDown={(event) => {
        // The comparison is exact: with `onlyButtons` 1, a press with the main and the secondary
        // button together (3) starts nothing.
        if (onlyButtons === undefined || event.buttons === onlyButtons) {
          event.preventDefault();
          // With the capture, moves keep coming here when the pointer leaves the narrow strip, and
          // its loss is what ends the drag below.
          event.currentTarget.setPointerCapture(event.pointerId);
          start.current = { position: getPosition(event), extent: getExtent() };
          setIsDragged(true);
          onStart();
        }
      }}
      onPointerMove={(event) => {
        if (!isDragged) {
          return;
        }

        // Has to be read before `onDrag`, which may change it, or the comparisons with the limits
        // below would miss the step.
        const before = getExtent();
        const wanted =
          start.current.extent + (getPosition(event) - start.current.position) * growthDirection;
        // Counted from the start of the drag, so rounding and clamping don't add up over the
        // moves. Starting at 300 with a minimum of 200 and growth 1, 150 pixels to the left want
        // 150 and give 200.
        onDrag(Math.round(clamp(wanted, minExtent, largest)));

        // Compares the extent before the move with the unclamped one. An extent held at the
        // minimum of 200 while 150 is wanted takes the second branch on each move, so the handlers
        // have to bear repeated calls.
        if (before <= minExtent && wanted >= minExtent) {
          onMinExtentExceed();
        } else if (before >= minExtent && wanted <= minExtent) {
          onMinExtentSucceed();
        }

        if (before <= largest && wanted >= largest) {
          onMaxExtentExceed();
        } else if (before >= largest && wanted <= largest) {
          onMaxExtentSubceed();
        }
      }}
      onLostPointerCapture={() => {
        // The browser releases the capture after the pointer goes up and also when it is
        // cancelled, so both ways of ending a drag come through here.
        setIsDragged(false);
        onEnd();
      }}
    />
  );
};

/**
 * The strip is 12px wide and shifted by 6px, so half of it lies on each side of the edge, with the
 * 2px line in its middle. `touch-action: none` keeps the browser from taking a touch for
 * scrolling, which would cancel the drag.
 */
export const resizingAnchorStylesheet = asStylesheet({
  id: "ui/components/resizing-anchor/resizing-anchor.css",
  css: `
.ResizingAnchor {
  position: absolute;
  z-index: 10;
  touch-action: none;

  &.disabled { display: none; }

  &::after {
    position: absolute;
    content: "";
    transition: background 0.2s;
  }

  &:is(:hover, .resizing)::after {
    background: var(--blue);
    transition-delay: 0.5s;
  }

  &.horizontal {
    inset-block: 0;
    width: 12px;
    cursor: col-resize;

    &.leading { left: -6px; }
    &.trailing { right: -6px; }
    &::after { inset-block: 0; left: 5px; width: 2px; }
  }

  &.vertical {
    inset-inline: 0;
    height: 12px;
    cursor: row-resize;

    &.leading { top: -6px; }
    &.trailing { bottom: -6px; }
    &::after { inset-inline: 0; top: 5px; height: 2px; }
  }
}
`,
});
