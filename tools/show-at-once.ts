import { readFile } from "node:fs/promises";
import type { Plugin } from "esbuild";

const waiting = "globalMostRecentFallbackTime + 300 - now()";

/**
 * React shows a spinner for 300 ms at least, so that pages which load over a network don't flicker. Ours have
 * nearly everything at hand: without this, each view would open that much later than it could.
 */
export const showAtOnce: Plugin = {
  name: "show-at-once",
  setup: ({ onLoad }) =>
    onLoad({ filter: /react-dom-client\.production\.js$/ }, async ({ path }) => {
      const source = await readFile(path, "utf8");

      if (!source.includes(waiting)) {
        throw new Error(`React no longer waits by "${waiting}": look for how it does now`);
      }

      return { contents: source.replace(waiting, "0") };
    }),
};
