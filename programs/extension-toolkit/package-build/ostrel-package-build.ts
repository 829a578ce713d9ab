import { mkdirSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { parseArgs } from "node:util";
import { build } from "esbuild";
import { getDeclaredRanges, isOfApplicationAlone } from "#extensions/kit/contracts.ts";
import { importMany } from "./import-many.ts";
import { includeModules } from "./include-modules.ts";
import { fail, readPackageJson } from "./package-json.ts";

// Puts an extension into the one file that Ostrel loads. What Ostrel serves, and what it can load from where npm has
// installed it, stays outside of it.

const { values } = parseArgs({ options: { "entry-point": { type: "string" } } });
const packageJson = readPackageJson();
const { name, main = "./dist/index.js" } = packageJson;
const declared = Object.keys(getDeclaredRanges(packageJson));
const entryPoint =
  values["entry-point"] ?? fail("Usage: ostrel-package-build --entry-point ./src/index.ts");

const { outputFiles } = await build({
  entryPoints: [entryPoint],
  outfile: main,
  bundle: true,
  platform: "browser",
  format: "cjs",
  target: "es2024",
  jsx: "automatic",
  keepNames: true,
  define: { "process.env.NODE_ENV": '"production"' },
  // In the order in which Ostrel finds the libraries that stay outside
  conditions: [],
  mainFields: ["browser", "main", "module"],
  external: [
    "@k8sostrel/*",
    "@ostrelapp/*",
    ...declared.filter(isOfApplicationAlone).flatMap((library) => [library, `${library}/*`]),
  ],
  loader: { ".svg": "dataurl", ".png": "dataurl" },
  plugins: [
    importMany(name),
    includeModules(declared.filter((library) => !isOfApplicationAlone(library))),
  ],
  write: false,
}).catch(() => process.exit(1));

for (const { path, contents } of outputFiles) {
  mkdirSync(dirname(path), { recursive: true });
  // Ostrel loads the file as soon as it has changed, and then it must be whole.
  writeFileSync(`${path}.new`, contents);
  renameSync(`${path}.new`, path);
}

console.log(`Built ${main}. An Ostrel that has this extension loads it now.`);
