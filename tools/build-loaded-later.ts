import { readFile } from "node:fs/promises";
import { basename, resolve } from "node:path";
import { build, type Plugin } from "esbuild";

// The code editor is as large as the rest of a window, which loads it with the first text that it shows, the
// terminal with the first shell, what draws charts with the first one, and prices with the first costs. Workers
// have bundles of their own by nature.

const editor = "src/ui/components/code-editor";

const entryPoints = {
  monaco: `${editor}/monaco.ts`,
  "editor.worker": `${editor}/editor.worker.ts`,
  "yaml.worker": `${editor}/yaml.worker.ts`,
  "token-counter.worker": "src/assistant/engine/page/token-counter.worker.ts",
  "markdown.worker": "src/ui/components/markdown/markdown.worker.ts",
  "chart-library": "src/ui/components/charts/chart-library.ts",
  "price-catalogues": "src/metrics/costs/page/price-catalogues.ts",
  "terminal-widget": "src/terminal/emulator/page/terminal-widget.ts",
};

/** The version of a library for workers: the one for pages needs a document. */
export const forWorkers = {
  "decode-named-character-reference": resolve(
    "node_modules/decode-named-character-reference/index.js",
  ),
};

/** Leads what is loaded later to its own bundle, in the bundles of windows. */
export const loadLater: Plugin = {
  name: "load-later",
  setup: ({ onLoad, onResolve }) => {
    onResolve(
      { filter: /\/(?:chart-library|monaco|price-catalogues|terminal-widget)\.ts$/ },
      ({ kind, path }) =>
        kind === "dynamic-import"
          ? { path: `/build/${basename(path, ".ts")}.js`, external: true }
          : undefined,
    );

    onLoad({ filter: /\/workers\.ts$/ }, async ({ path }) => ({
      contents: (await readFile(path, "utf8")).replaceAll(
        /new URL\("\.\/(.*)\.ts", import\.meta\.url\)/g,
        '"/build/$1.js"',
      ),
      loader: "ts",
    }));
  },
};

/** Lets a bundle bring its styles along, as nothing else in the page would load them. */
const stylesInScript: Plugin = {
  name: "styles-in-script",
  setup: ({ onLoad }) =>
    onLoad({ filter: /\.css$/ }, async ({ path }) => {
      const { outputFiles } = await build({
        entryPoints: [path],
        bundle: true,
        minify: true,
        write: false,
        loader: { ".ttf": "dataurl" },
      });
      const css = JSON.stringify(outputFiles[0]?.text);

      return {
        contents: `document.head.append(Object.assign(document.createElement("style"), { textContent: ${css} }))`,
      };
    }),
};

export const buildLoadedLater = async (output: string): Promise<void> => {
  await build({
    entryPoints,
    outdir: output,
    bundle: true,
    platform: "browser",
    format: "esm",
    target: "chrome138",
    sourcemap: true,
    minify: true,
    alias: forWorkers,
    plugins: [stylesInScript],
  });
};
