import { getClassPlugin } from "../class-plugin.ts";

export const blockPlugin = getClassPlugin("$block", {
  true: "display: block",
  inline: "display: inline-block",
});

/** The element has no box of its own, as if its children stood in its place. */
export const displayContentsPlugin = getClassPlugin("$displayContents", {
  true: "display: contents",
});

export const hiddenPlugin = getClassPlugin("$hidden", { true: "display: none" });

/** The element keeps its place, and still receives the pointer. */
export const visuallyHiddenPlugin = getClassPlugin("$visuallyHidden", { true: "opacity: 0" });

/** A plugin for modal dialogs, which darken what is behind them. */
export const invisibleBackdropPlugin = getClassPlugin("$invisibleBackdrop", {
  true: "&::backdrop { background-color: transparent }",
});
