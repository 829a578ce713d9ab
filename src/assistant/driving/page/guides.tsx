/*
 * Draws the cues of a driving tool from the view alone, without state of its own. The ring stands
 * 5 pixels out at the sides and 4 at top and bottom, hence the 10 and 8 added to its size. Each
 * press has its `at` as key, so a new one mounts a new ripple.
 */
import type { CSSProperties } from "react";
import type { DrivingView } from "./view.ts";

const placedAt = ({ x, y }: { readonly x: number; readonly y: number }): CSSProperties => ({
  left: x,
  top: y,
});

/**
 * Pointer and caption take the same duration, so they travel together.
 */
const glideTakes = (milliseconds: number): CSSProperties => ({
  transitionDuration: `${milliseconds}ms`,
});

/** Shows where a tool is about to act, and where it does. */
export const DrivingCues = ({ pointer, target, press, caption }: DrivingView["cues"]) => (
  <div className="DrivingCues" aria-hidden>
    {target && (
      <div
        className="ring"
        style={{
          ...placedAt({ x: target.x - 5, y: target.y - 4 }),
          width: target.width + 10,
          height: target.height + 8,
        }}
      />
    )}
    {press && <div key={press.at} className="ripple" style={placedAt(press)} />}
    {pointer && (
      <svg
        aria-hidden
        className="pointer"
        viewBox="0 0 26 26"
        style={{
          ...placedAt({ x: pointer.x - 4, y: pointer.y - 2 }),
          ...glideTakes(pointer.glideMs),
        }}
      >
        <path d="M4 2v18l5-5 3 7 3-1.3-3-7h7z" fill="white" stroke="#222" strokeWidth="1.5" />
      </svg>
    )}
    {pointer && caption && (
      <div
        className="caption"
        style={{
          ...placedAt({ x: pointer.x + 18, y: pointer.y + 22 }),
          ...glideTakes(pointer.glideMs),
        }}
      >
        {caption}
      </div>
    )}
  </div>
);
