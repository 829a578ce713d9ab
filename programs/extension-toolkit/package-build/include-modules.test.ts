/*
 * Bundles a small tree of made-up npm packages with `includeModules`, then reads from the text of
 * the bundle which of them stayed outside, as `require` calls, and which were taken in, told by
 * their `console.log`. The packages are written to a temporary folder first, since esbuild
 * resolves them from disk.
 */
import { mkdir, mkdtempDisposable, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { build } from "esbuild";
import { expect, it } from "vitest";
import { includeModules } from "./include-modules.ts";

/**
 * `classic` has a CommonJS `main`, `modern` and `for-windows` lead to ES modules,
 * `for-imports/part` can't be found by a `require` call, and `above` is CommonJS but needs
 * `below`, which isn't.
 */
const files = {
  "index.js": `import "classic"; import "modern"; import "for-windows"; import "for-imports/part"; import "above";`,
  "node_modules/classic/package.json": `{ "main": "main.js", "module": "module.js" }`,
  "node_modules/classic/main.js": `exports.text = "classic";`,
  "node_modules/classic/module.js": `export const text = "classic";`,
  "node_modules/modern/package.json": `{ "type": "module", "main": "index.js" }`,
  "node_modules/modern/index.js": `console.log("modern"); export {};`,
  "node_modules/for-windows/package.json": `{ "exports": { "browser": "./page.js", "require": "./main.cjs" } }`,
  "node_modules/for-windows/page.js": `console.log("for windows"); export {};`,
  "node_modules/for-windows/main.cjs": "",
  "node_modules/above/package.json": `{}`,
  "node_modules/above/index.js": `console.log("above"); require("below");`,
  "node_modules/below/package.json": `{ "exports": { "node": "./main.js", "default": "./page.js" } }`,
  "node_modules/below/page.js": `console.log("below"); export {};`,
  "node_modules/for-imports/package.json": `{ "exports": { "./part": { "import": "./part.mjs" } } }`,
  "node_modules/for-imports/part.mjs": `console.log("a part");`,
};

it("takes in only the libraries that Ostrel could not load from where they are installed", async () => {
  // The folder is removed when the test ends, also when an expectation fails.
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-libraries-"));

  for (const [path, content] of Object.entries(files)) {
    await mkdir(dirname(join(folder.path, path)), { recursive: true });
    await writeFile(join(folder.path, path), content);
  }

  // The plugin's lookups follow these options: with `main` before `module`, `classic` resolves to
  // its CommonJS file.
  const { outputFiles } = await build({
    entryPoints: [join(folder.path, "index.js")],
    bundle: true,
    platform: "browser",
    format: "cjs",
    conditions: [],
    mainFields: ["browser", "main", "module"],
    plugins: [includeModules(["classic", "modern", "for-windows", "for-imports", "above"])],
    write: false,
  });
  const code = outputFiles[0]?.text ?? "";

  expect(code.match(/(?<=require\(")[^"]+/g)).toEqual(["classic"]);
  // This is the order of the text, not of running: `below` stands first, though `above` logs
  // before it requires it.
  expect(code.match(/(?<=console\.log\(")[^"]+/g)).toEqual([
    "below",
    "modern",
    "for windows",
    "a part",
    "above",
  ]);
});
