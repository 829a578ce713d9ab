import type { Bounds, Display, WindowState } from "#desktop/contracts.ts";
import {
  canBeDragged,
  findDisplay,
  fitInto,
  isPositioned,
  type WantedBounds,
} from "#desktop/displays.ts";
import type { WindowPlacement } from "../contracts.ts";
import type { OstrelWindowOptions } from "./contracts.ts";
import type { KeptPlace } from "./kept-places.ts";

/** Where a window goes that is placed, from where it is or would be: whole within one display. */
export const resolvePlacement = (
  { bounds, displayId }: WindowPlacement,
  base: WantedBounds,
  displays: readonly Display[],
): { readonly bounds: Bounds; readonly display: Display | undefined } => {
  const named = displays.find(({ id }) => id === displayId);
  // On another display it keeps its size alone.
  const isOnNamed = !named || findDisplay(base, displays) === named;
  const start = isOnNamed ? base : { width: base.width, height: base.height };
  const wanted = { ...start, ...bounds };
  const display = named ?? findDisplay(wanted, displays);

  return { bounds: display ? fitInto(display, wanted) : { x: 0, y: 0, ...wanted }, display };
};

/** Where and how a window opens. */
export const getOpeningPlace = (
  {
    defaultWidth: width,
    defaultHeight: height,
    placement,
    position,
    restoresFullScreen = true,
  }: Pick<
    OstrelWindowOptions,
    "defaultWidth" | "defaultHeight" | "placement" | "position" | "restoresFullScreen"
  >,
  kept: KeptPlace | undefined,
  displays: readonly Display[],
): { readonly bounds: Bounds; readonly state: WindowState } => {
  if (placement) {
    return {
      bounds: resolvePlacement(placement, { width, height }, displays).bounds,
      state: placement.state ?? "normal",
    };
  }

  const wanted: WantedBounds = { width, height, ...kept?.bounds, ...position };
  const state = kept?.isMaximized ? "maximized" : "normal";

  return {
    // The user may have left it partly outside. Only where he could not drag it back, it can't stay.
    bounds:
      isPositioned(wanted) && canBeDragged(wanted, displays)
        ? wanted
        : resolvePlacement({}, wanted, displays).bounds,
    state: kept?.isFullScreen && restoresFullScreen ? "fullscreen" : state,
  };
};
