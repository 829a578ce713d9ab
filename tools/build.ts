import { copyFileSync, rmSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { type BuildOptions, build, type Metafile, type Plugin } from "esbuild";
import { buildClient } from "./build-client.ts";
import { buildExtensionPackages } from "./build-extension-packages.ts";
import { buildLoadedLater } from "./build-loaded-later.ts";
import { buildMain } from "./build-main.ts";
import { buildProxy } from "./build-proxy.ts";
import { forNode } from "./for-node.ts";
import { forPages } from "./for-pages.ts";
import { unpackPrograms } from "./unpack-programs.ts";

const output = "static/build";

// `npm run build -- --development` makes windows whose libraries tell more of what they do.
const environment = process.argv.includes("--development") ? "development" : "production";

/** The packages of variable fonts append a word to the names of their families. */
const fontNames: Plugin = {
  name: "font-names",
  setup: ({ onLoad }) =>
    onLoad({ filter: /@fontsource-variable.*\.css$/ }, async ({ path }) => ({
      contents: (await readFile(path, "utf8")).replaceAll(" Variable'", "'"),
      loader: "css",
    })),
};

const windowOptions = {
  outdir: output,
  ...forPages,
  define: { "process.env.NODE_ENV": JSON.stringify(environment) },
  plugins: [fontNames, ...forPages.plugins],
  sourcemap: true,
  minifySyntax: true,
  minifyWhitespace: true,
  // What fails to render is told by the name of its component. To shorten names and put them back at each call costs
  // a tenth of the start.
  minifyIdentifiers: false,
} satisfies BuildOptions;

/** The paths of all that a bundle imports before it runs. */
const findChunks = ({ outputs }: Metafile, bundle: string, found = new Set<string>()) => {
  for (const { path, kind } of outputs[bundle]?.imports ?? []) {
    if (kind === "import-statement" && !found.has(path)) {
      findChunks({ inputs: {}, outputs }, path, found.add(path));
    }
  }

  return found;
};

const buildWindow = async () => {
  const { metafile } = await build({
    entryPoints: { ostrel: "src/start/page/window.ts" },
    ...windowOptions,
    // What is loaded later shares its modules with the window.
    splitting: true,
    metafile: true,
    banner: { js: "//# allFunctionsCalledOnLoad" },
  });
  const chunks = Array.from(findChunks(metafile, `${output}/ostrel.js`), (path) =>
    path.replace("static", ""),
  );
  await build({
    entryPoints: {
      fonts: "src/settings/themes/page/fonts.css",
      message: "src/start/page/message-page.ts",
      "begin-page": "src/start/page/begin-page.ts",
    },
    ...windowOptions,
    define: { ...windowOptions.define, windowChunks: JSON.stringify(chunks) },
  });
};

rmSync(output, { recursive: true, force: true });

// Main's bundle holds the digests of all programs.
await buildProxy();
await unpackPrograms();

await Promise.all([
  buildClient(),
  buildExtensionPackages("resources"),
  buildLoadedLater(output),
  buildMain(output),
  build({
    entryPoints: { "start-main": "src/start/main/start-main.ts" },
    outdir: output,
    outExtension: { ".js": ".cjs" },
    ...forNode,
    define: { "import.meta.dirname": "__dirname" },
  }),
  // Main puts each into a page that holds nothing else.
  build({
    entryPoints: {
      "support-chat-frame": "src/account/support-chat/page/frame.ts",
      "surveys-frame": "src/account/surveys/page/frame.ts",
    },
    outdir: output,
    ...forPages,
    format: "iife",
    minify: true,
  }),
  buildWindow(),
]);

// Its address lies among the bundles.
copyFileSync("static/sub-window.html", `${output}/sub-window.html`);
