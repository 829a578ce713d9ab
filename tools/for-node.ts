import type { BuildOptions } from "esbuild";
import { withoutSubstitutes } from "./without-substitutes.ts";

/** How esbuild bundles what our Node.js runs. */
export const forNode = {
  bundle: true,
  platform: "node",
  format: "cjs",
  target: "node26",
  plugins: [withoutSubstitutes],
} satisfies BuildOptions;
