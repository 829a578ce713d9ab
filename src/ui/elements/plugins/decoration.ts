import { getClassPlugin } from "../class-plugin.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

const boxShadow = getPluginStyles("box-shadow", {
  "box-shadow--*": {
    elevated: "box-shadow: inset 0 1px 0 rgb(255 255 255 / 0.1), 0 8px 16px rgb(0 0 0 / 0.24)",
    subtle: "box-shadow: 0 3px 7px #0000003a, 0 0.6px 2px #0000003a",
  },
});

export const boxShadowPlugin = getPlugin({
  props: ["$boxShadow"],
  stylesheet: boxShadow.stylesheet,
  getChanges: ({ $boxShadow }: { readonly $boxShadow: true | "elevated" | "subtle" }) => ({
    classes: boxShadow.classes["box-shadow--*"][$boxShadow === true ? "elevated" : $boxShadow],
  }),
});

export const gradientPlugin = getClassPlugin("$gradient", {
  true: "background-image: var(--surfaceGradient)",
});

export const grayscalePlugin = getClassPlugin("$grayscale", { true: "filter: grayscale(100%)" });

const tint = getPluginStyles("tint", { tint: "&, & * { fill: var(--element-tint) }" });

/** Fills the shapes of images in the element, with any colour of CSS. */
export const tintPlugin = getPlugin({
  props: ["$tint"],
  stylesheet: tint.stylesheet,
  getChanges: ({ $tint }: { readonly $tint: string }) => ({
    classes: tint.classes.tint,
    style: { "--element-tint": $tint },
  }),
});

const faded = getPluginStyles("faded", { faded: "opacity: 50%" });

/**
 * A plugin that fades an element for anything truthy, such as the version that a package is already installed
 * in.
 */
export const fadedPlugin = getPlugin({
  props: ["$faded"],
  stylesheet: faded.stylesheet,
  getChanges: (_: { readonly $faded: unknown }) => ({ classes: faded.classes.faded }),
});

export const transitionPlugin = getClassPlugin("$transition", {
  true: "transition: all 0.2s ease-in-out",
});
