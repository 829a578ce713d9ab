import type { BuildOptions } from "esbuild";
import { loadLater } from "./build-loaded-later.ts";
import { registerHostPackages } from "./host-packages.ts";
import { showAtOnce } from "./show-at-once.ts";
import { withoutSubstitutes } from "./without-substitutes.ts";

/** How esbuild bundles what the application's windows run. */
export const forPages = {
  bundle: true,
  // Resolving a module of Node.js fails here, and with it the build: pages have none.
  platform: "browser",
  format: "esm",
  target: "chrome138",
  jsx: "automatic",
  loader: { ".woff2": "file", ".ttf": "file", ".png": "file", ".svg": "dataurl" },
  assetNames: "assets/[name]",
  plugins: [loadLater, registerHostPackages, showAtOnce, withoutSubstitutes],
} satisfies BuildOptions;
