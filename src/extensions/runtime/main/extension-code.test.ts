/*
 * Builds a small extension in a temporary folder and reads it through the main feature, with real
 * files and the real resolver. The first read has to collect the modules that can be reached from
 * the entrypoint. Two later imports then go through the reader that this read left in the
 * container, so their order matters.
 */
import { mkdir, mkdtemp, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { readExtensionCodeInjectable, readImportedModuleInjectable } from "../extension-code.ts";
import { extensionRuntimeMainFeature } from "./feature.ts";

/**
 * Each import stands for one case. "react" is served, "missing" has no file, and the computed path
 * to later.js can't be seen in the source. The parser names another file for browsers, and its
 * browser field turns disk.js off.
 */
const files = {
  "package.json": "{}",
  "dist/index.js": `
    require("./parts"); require("react"); require("fs"); require("parser"); require("missing");
    const name = "later"; require("./" + name);`,
  "dist/parts/index.js": "",
  "dist/later.js": "exports.late = true;",
  "node_modules/parser/package.json": JSON.stringify({
    exports: { ".": { browser: "./for-pages.js", require: "./for-node.js" } },
    browser: { "./disk.js": false },
    dependencies: { zod: "^3.0.0" },
  }),
  "node_modules/parser/for-pages.js": `require("events"); require("./disk"); require("zod");`,
  "node_modules/parser/disk.js": "",
  "node_modules/zod/index.js": "",
};

it("reads an extension with all that it imports, as it is for windows", async () => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-extension-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const home = join(folder, "where it lies");

  for (const [name, content] of Object.entries(files)) {
    await mkdir(dirname(join(home, name)), { recursive: true });
    await writeFile(join(home, name), content);
  }

  // As extensions are linked that somebody works on.
  await symlink(home, join(folder, "linked"));
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, extensionRuntimeMainFeature);
  const packageJsonPath = join(folder, "linked", "package.json");
  const read = await di.inject(readExtensionCodeInjectable)({
    packageJsonPath,
    entrypoint: "dist/index.js",
    served: ["react"],
  });
  // Paths are expected under the real folder, although the extension is read through the link.
  const at = (name: string) => ({ kind: "file", path: join(home, name) });

  // Sources are taken out before comparing. Modules come in the order in which they were first
  // reached, and only those from node_modules carry dependencies.
  expect(read.isOk && read.value.map(({ source: _, ...module }) => module)).toEqual([
    {
      path: join(home, "dist/index.js"),
      imports: {
        "./parts": at("dist/parts/index.js"),
        fs: { kind: "built-in" },
        parser: at("node_modules/parser/for-pages.js"),
      },
    },
    { path: join(home, "dist/parts/index.js"), imports: {} },
    {
      path: join(home, "node_modules/parser/for-pages.js"),
      dependencies: { zod: "^3.0.0" },
      imports: {
        events: { kind: "built-in" },
        "./disk": { kind: "left-out" },
        zod: at("node_modules/zod/index.js"),
      },
    },
    { path: join(home, "node_modules/zod/index.js"), dependencies: {}, imports: {} },
  ]);

  const importer = join(home, "dist/index.js");
  const importLater = (specifier: string) =>
    di.inject(readImportedModuleInjectable)({ packageJsonPath, importer, specifier });
  // The first read could not find this file, as its path is put together at run time.
  expect(await importLater("./later")).toMatchObject({
    value: { module: { source: "exports.late = true;" } },
  });
  // While reading a whole extension, a missing import is merely left out; asked for by itself, it
  // is an error.
  expect(await importLater("missing")).toMatchObject({
    error: new Error('Cannot find module "missing"'),
  });
});
