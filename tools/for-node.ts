import type { BuildOptions } from "esbuild";

/** How esbuild bundles what our Node.js runs. */
export const forNode = {
  bundle: true,
  platform: "node",
  format: "cjs",
  target: "node26",
} satisfies BuildOptions;
