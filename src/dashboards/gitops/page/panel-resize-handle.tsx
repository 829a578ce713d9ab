/*
 * Lets a user change the height of a panel by dragging or by keys. The height belongs to the
 * owner: the handle reports each new one by onResize and gets it back as a prop. A drag starts on
 * pointer down, goes on with moves and ends when the pointer capture is lost, however that comes
 * about. onResizeEnd marks the point at which a change is complete.
 */
import { type ComponentProps, type KeyboardEvent, type PointerEvent, useRef } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { type TShirtSize, tShirtSizeInPixels } from "#ui/elements/scale.ts";

type PanelResizeHandleProps = ComponentProps<typeof Div> & {
  /** That of the panel, in pixels as all others. */
  readonly height: number;
  readonly minHeight: number;
  readonly onResize: (height: number) => void;
  /**
   * Follows a drag that has moved, or the release of a resizing key. It carries no height, so the
   * owner has to use the last one from onResize.
   */
  readonly onResizeEnd: () => void;
  /** The user wants the height that the panel has by itself. */
  readonly onReset: () => void;
  /** What is free below the panel. */
  readonly gap: TShirtSize;
  /** By which keys change the height. */
  readonly step?: number | undefined;
};

/**
 * The release of these ends a resize, so a key held down reports many heights but one end. Enter
 * is absent, as it resets.
 */
const resizingKeys = ["ArrowDown", "ArrowUp", "Home"];

/** Lies in the gap below a panel, in an element around both, and makes the panel higher and lower. */
export const PanelResizeHandle = ({
  height,
  minHeight,
  onResize,
  onResizeEnd,
  onReset,
  gap,
  step = 10,
  ...props
}: PanelResizeHandleProps) => {
  // A ref and not state, as it changes during a drag without a need to render.
  const drag = useRef<{ y: number; height: number; hasMoved: boolean }>(undefined);

  const begin = (event: PointerEvent<HTMLElement>) => {
    if (event.button === 0) {
      event.preventDefault();
      // All moves come to the handle then, and the page shows its cursor.
      event.currentTarget.setPointerCapture(event.pointerId);
      event.currentTarget.focus({ preventScroll: true });
      // The height is kept as it was at the start, since the prop changes with each move and
      // adding the whole distance to that would count it twice.
      drag.current = { y: event.clientY, height, hasMoved: false };
    }
  };

  const move = ({ clientY }: PointerEvent) => {
    const { current } = drag;

    // A move to the same place doesn't start a resize. Once it has started, coming back to the
    // first place counts too: from 200 at 500, a move to 560 gives 260, and back to 500 gives 200.
    if (current && (current.hasMoved || clientY !== current.y)) {
      current.hasMoved = true;
      onResize(Math.max(minHeight, current.height + clientY - current.y));
    }
  };

  const end = () => {
    // A mere click has changed nothing and so reports no end.
    if (drag.current?.hasMoved) {
      onResizeEnd();
    }

    drag.current = undefined;
  };

  const pressKey = (event: KeyboardEvent) => {
    const actions: Readonly<Record<string, () => void>> = {
      ArrowDown: () => onResize(height + step),
      ArrowUp: () => onResize(Math.max(minHeight, height - step)),
      Home: () => onResize(minHeight),
      Enter: onReset,
    };
    // Other keys find no action and keep their usual effect, such as Tab moving the focus.
    const act = actions[event.key];

    if (act) {
      event.preventDefault();
      act();
    }
  };

  // Given props come after the handlers and replace those of the same name. The class name is
  // merged, and the style stands last, so the height follows the gap in any case.
  return (
    <Div
      role="separator"
      aria-orientation="horizontal"
      aria-label="Resize"
      aria-valuenow={height}
      aria-valuemin={minHeight}
      aria-valuetext={`${height} pixels tall`}
      tabIndex={0}
      onPointerDown={begin}
      onPointerMove={move}
      onLostPointerCapture={end}
      onDoubleClick={onReset}
      onKeyDown={pressKey}
      onKeyUp={({ key }) => resizingKeys.includes(key) && onResizeEnd()}
      {...props}
      $className={["PanelResizeHandle", props.$className]}
      $style={{ height: tShirtSizeInPixels(gap) }}
    >
      <span className="PanelResizeGrip" />
    </Div>
  );
};

/**
 * "top: 100%" places the handle right below the element around it, which has to be positioned.
 * Without "touch-action: none", a drag by touch would scroll the page.
 */
export const panelResizeHandleStylesheet = asStylesheet({
  id: "dashboards/gitops/panel-resize-handle",
  css: `
.PanelResizeHandle {
  position: absolute;
  z-index: 1;
  top: 100%;
  right: 0;
  left: 0;
  display: flex;
  gap: 8px;
  align-items: center;
  color: var(--borderColor);
  cursor: row-resize;
  touch-action: none;

  &::before, &::after {
    flex: 1;
    height: 1px;
    background: currentcolor;
    content: "";
  }

  &:hover, &:focus-visible, &:active { color: var(--primary) }
  &:focus-visible { outline: none }
}

.PanelResizeGrip {
  width: 24px;
  height: 5px;
  border-block: 1px solid currentcolor;
}
`,
});
