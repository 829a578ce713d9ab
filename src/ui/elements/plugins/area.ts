import { getPlugin } from "../plugin.ts";

/** A flex container that fills what is around it and clips what doesn't fit. */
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

/** Fills its share of an area. */
export const areaContentPlugin = getPlugin({
  props: ["$areaContent"],
  getChanges: (_: { readonly $areaContent: true }) => ({ props: { $flexChild: true } }),
});
