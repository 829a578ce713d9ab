/*
 * Sets how an element treats content that is too large, with one class for each axis. A string
 * such as "auto" counts for both axes, while an object may leave one out.
 */
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Behaviour = "hidden" | "visible" | "scroll" | "auto";

type Overflow =
  | Behaviour
  | {
      /**
       * CSS turns `visible` into `auto` if the other axis is hidden or scrolls, so `{ x:
       * "visible", y: "scroll" }` can scroll sideways, too.
       */
      readonly x?: Behaviour | undefined;
      readonly y?: Behaviour | undefined;
      /**
       * The content can still be scrolled; only the bar is gone.
       */
      readonly hideScrollbar?: boolean | undefined;
    };

const { classes, stylesheet } = getPluginStyles("overflow", {
  "overflow__x--*": {
    hidden: "overflow-x: hidden",
    visible: "overflow-x: visible",
    scroll: "overflow-x: scroll",
    auto: "overflow-x: auto",
  },
  "overflow__y--*": {
    hidden: "overflow-y: hidden",
    visible: "overflow-y: visible",
    scroll: "overflow-y: scroll",
    auto: "overflow-y: auto",
  },
  "overflow__hide-scrollbar": "scrollbar-width: none",
});

export const overflowPlugin = getPlugin({
  props: ["$overflow"],
  stylesheet,
  getChanges: ({ $overflow }: { readonly $overflow: Overflow }) => {
    const { x, y, hideScrollbar } =
      typeof $overflow === "string"
        ? { x: $overflow, y: $overflow, hideScrollbar: false }
        : $overflow;

    return {
      classes: [
        x && classes["overflow__x--*"][x],
        y && classes["overflow__y--*"][y],
        hideScrollbar && classes["overflow__hide-scrollbar"],
      ],
    };
  },
});
