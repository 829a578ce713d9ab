/*
 * Two plugins that are no more than tables from the values of a prop to CSS. The first switches
 * off pointer events for all descendants, however deep, so that a press on an icon in a button has
 * the button as its target.
 */
import { getClassPlugin } from "../class-plugin.ts";

/** The element itself receives the pointer in place of what it holds. */
export const noPointerEventsPlugin = getClassPlugin("$noPointerEvents", {
  true: "& * { pointer-events: none }",
});

/**
 * The keys are the values of `$cursor`. Up to "zoom-out" they are the keywords of CSS; the
 * directions after that are spelled out, so `col-resize` is written "column-resize" and
 * `nesw-resize` is "northeast-and-southwest-resize".
 */
export const cursorPlugin = getClassPlugin("$cursor", {
  alias: "cursor: alias",
  "all-scroll": "cursor: all-scroll",
  cell: "cursor: cell",
  "context-menu": "cursor: context-menu",
  copy: "cursor: copy",
  crosshair: "cursor: crosshair",
  default: "cursor: default",
  grab: "cursor: grab",
  grabbing: "cursor: grabbing",
  help: "cursor: help",
  move: "cursor: move",
  "no-drop": "cursor: no-drop",
  none: "cursor: none",
  "not-allowed": "cursor: not-allowed",
  pointer: "cursor: pointer",
  progress: "cursor: progress",
  "row-resize": "cursor: row-resize",
  text: "cursor: text",
  "vertical-text": "cursor: vertical-text",
  wait: "cursor: wait",
  "zoom-in": "cursor: zoom-in",
  "zoom-out": "cursor: zoom-out",
  "column-resize": "cursor: col-resize",
  "east-resize": "cursor: e-resize",
  "west-resize": "cursor: w-resize",
  "north-resize": "cursor: n-resize",
  "south-resize": "cursor: s-resize",
  "northeast-resize": "cursor: ne-resize",
  "northwest-resize": "cursor: nw-resize",
  "southeast-resize": "cursor: se-resize",
  "southwest-resize": "cursor: sw-resize",
  "east-and-west-resize": "cursor: ew-resize",
  "north-and-south-resize": "cursor: ns-resize",
  "northeast-and-southwest-resize": "cursor: nesw-resize",
  "northwest-and-southeast-resize": "cursor: nwse-resize",
});
