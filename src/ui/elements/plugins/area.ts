import { getPlugin } from "../plugin.ts";

/** A flex container that clips what doesn't fit. What is to fill it has `$areaContent`. */
export const areaPlugin = getPlugin({
  props: ["$area"],
  getChanges: ({
    $flex,
    $overflow,
  }: {
    readonly $area: true;
    readonly $flex?: unknown;
    readonly $overflow?: unknown;
  }) => ({
    props: {
      $flex: {
        verticalAlign: "stretch",
        horizontalAlign: "stretch",
        ...(typeof $flex === "object" && $flex),
      },
      $overflow: $overflow || "hidden",
    },
  }),
});

/** Takes its share of what is free in the area around it. */
export const areaContentPlugin = getPlugin({
  props: ["$areaContent"],
  getChanges: (_: { readonly $areaContent: true }) => ({ props: { $flexChild: true } }),
});
