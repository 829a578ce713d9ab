import type { TShirtSize } from "./scale.ts";

type Vertical = "top" | "bottom";
type Horizontal = "left" | "right";

/** Where something lies around its anchor: "bottom span-right" begins below its left edge. */
export type PositionArea =
  | Vertical
  | Horizontal
  | `${Vertical} ${Horizontal}`
  | `${Vertical} span-${Horizontal | "all"}`
  | `${Horizontal} span-${Vertical | "all"}`;

/** In the window. */
export type Point = { readonly x: number; readonly y: number };

/** The value of `$anchoredAt`. */
export type AnchoredAt =
  | PositionArea
  | {
      readonly position?: PositionArea | undefined;
      /** Takes the place of the nearest element around that has `$anchor`. */
      readonly point?: Point | undefined;
      /** "xs" unless given. */
      readonly gap?: TShirtSize | undefined;
      /** As wide as the anchor. */
      readonly width?: "anchor" | undefined;
    };
