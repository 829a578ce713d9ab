import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

const { classes, stylesheet } = getPluginStyles("flex-child", {
  "flex-child": "flex: 1 1 0",
  "flex-child--shrinkable": "flex: 1 1 0; min-height: 0; min-width: 0",
  "flex-child--fixed": "flex-shrink: 0",
});

/** Takes its share of what is free in a flex container; a number is how many shares. */
export const flexChildPlugin = getPlugin({
  props: ["$flexChild"],
  // 0 is a number of shares, too.
  takesFalsy: true,
  stylesheet,
  getChanges: ({ $flexChild }: { readonly $flexChild: true | "shrinkable" | "fixed" | number }) => {
    if (typeof $flexChild === "number") {
      return { classes: classes["flex-child--shrinkable"], style: { flexGrow: $flexChild } };
    }

    return {
      classes: $flexChild === true ? classes["flex-child"] : classes[`flex-child--${$flexChild}`],
    };
  },
});
