import type { Plugin } from "esbuild";

/** Leaves out what features bring along for tests: see `src/core/container/substitutes.ts`. */
export const withoutSubstitutes: Plugin = {
  name: "without-substitutes",
  setup: ({ onLoad }) => onLoad({ filter: /substitutes\.ts$/ }, () => ({ contents: "" })),
};
