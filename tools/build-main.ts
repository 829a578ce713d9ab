import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { build } from "esbuild";
import { forNode } from "./for-node.ts";

/** Few ever need these, and they are half of all that main could load. They stay in `node_modules`. */
export const loadedOnDemand = [
  "@aws-sdk/client-account",
  "@aws-sdk/client-ecr",
  "@aws-sdk/client-eks",
  "@aws-sdk/client-sso",
  "@aws-sdk/client-sso-oidc",
  "@aws-sdk/client-sts",
  "@aws-sdk/core",
  "@aws-sdk/credential-provider-ini",
  "@azure/identity",
  "@lydell/node-pty",
  "@modelcontextprotocol/sdk",
  "@mozilla/readability",
  "@npmcli/arborist",
  "@smithy/core",
  "@smithy/signature-v4",
  "axios",
  "enhanced-resolve",
  "google-auth-library",
  "@segment/analytics-node",
  "linkedom",
  "npm-registry-fetch",
  "pac-resolver",
  "pacote",
  "quickjs-wasi",
  "systeminformation",
  "turndown",
];

/** What main leaves to other threads has bundles of its own. */
const buildWorkers = (folder: string) =>
  build({
    entryPoints: ["src/helm/charts/main/index-worker.ts"],
    outdir: folder,
    outExtension: { ".js": ".cjs" },
    ...forNode,
    minify: true,
  });

/**
 * Makes main's bundle, as a function for `start-main`. Even with the cache of compiled code, reading it took
 * half of a start. So it is short, and ASCII only, which the engine reads much faster.
 */
export const buildMain = async (folder: string) => {
  await buildWorkers(folder);
  await build({
    entryPoints: { main: "src/start/main/main.ts" },
    outdir: folder,
    outExtension: { ".js": ".cjs" },
    ...forNode,
    external: loadedOnDemand,
    define: {
      "import.meta.dirname": "__dirname",
      "import.meta.filename": "__filename",
      "process.env.NODE_ENV": '"production"',
    },
    banner: { js: "(function (exports, require, module, __filename, __dirname) {" },
    footer: { js: "})" },
    // Names stay, for the stacks of errors.
    minifyWhitespace: true,
    minifySyntax: true,
    lineLimit: 160,
    sourcemap: true,
  });

  // esbuild leaves other characters in regular expressions.
  const file = join(folder, "main.cjs");
  const text = await readFile(file, "utf8");
  const toEscape = (character: string) =>
    `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`;
  await writeFile(file, text.replaceAll(/[^\0-\x7f]/g, toEscape));
};
