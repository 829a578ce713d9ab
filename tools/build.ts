import { copyFileSync, rmSync } from "node:fs";
import { build } from "esbuild";
import { buildClient } from "./build-client.ts";
import { unpackPrograms } from "./unpack-programs.ts";

const output = "static/build";

rmSync(output, { recursive: true, force: true });

await Promise.all([
  unpackPrograms(),
  buildClient(),
  build({
    entryPoints: { main: "src/start/main/main.ts", "start-main": "src/start/main/start-main.ts" },
    outdir: output,
    outExtension: { ".js": ".cjs" },
    bundle: true,
    platform: "node",
    format: "cjs",
    target: "node26",
    define: { "import.meta.dirname": "__dirname" },
    sourcemap: true,
  }),
  build({
    entryPoints: {
      ostrel: "src/start/window/window.ts",
      message: "src/desktop/window/message-page.ts",
      "reload-when-bundle-is-back": "src/start/window/reload-when-bundle-is-back.ts",
    },
    outdir: output,
    bundle: true,
    // Resolving a module of Node.js fails here, and with it the build: pages have none.
    platform: "browser",
    format: "esm",
    target: "chrome138",
    jsx: "automatic",
    define: { "process.env.NODE_ENV": '"production"' },
    sourcemap: true,
    minify: true,
  }),
]);

// Its address lies among the bundles.
copyFileSync("static/sub-window.html", `${output}/sub-window.html`);
