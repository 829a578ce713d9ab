import { readFile } from "node:fs/promises";
import { build, type Plugin } from "esbuild";

// The code editor is as large as the rest of a window, which loads it with the first text that it shows. Its
// workers have bundles of their own by nature.

const folder = "src/ui/components/code-editor";

/** For the bundles of windows: leads what is loaded later to its own bundle. */
export const loadEditorLater: Plugin = {
  name: "load-editor-later",
  setup: ({ onLoad, onResolve }) => {
    onResolve({ filter: /\/monaco\.ts$/ }, ({ kind }) =>
      kind === "dynamic-import" ? { path: "/build/monaco.js", external: true } : undefined,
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

export const buildEditor = async (output: string): Promise<void> => {
  await build({
    entryPoints: ["monaco", "editor.worker", "yaml.worker"].map((name) => `${folder}/${name}.ts`),
    outdir: output,
    bundle: true,
    platform: "browser",
    format: "esm",
    target: "chrome138",
    sourcemap: true,
    minify: true,
    plugins: [stylesInScript],
  });
};
