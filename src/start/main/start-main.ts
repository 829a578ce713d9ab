import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import manifest from "#package.json" with { type: "json" };
import { prepareToRunWithCodeCache } from "./run-with-code-cache.ts";

// The application's entry. It runs the main bundle with what the engine compiled at the last start.

const file = join(import.meta.dirname, "main.cjs");
const userDataFolder =
  createCommandLine().valueOf("user-data-dir") ||
  createNamedFolders(manifest.productName).get("userData");

const run = prepareToRunWithCodeCache({
  file,
  cacheDirectory: join(userDataFolder, "Main Code Cache"),
  version: manifest.version,
});

/** What the build makes of main's bundle. */
type ModuleFunction = (
  this: unknown,
  exports: unknown,
  require: NodeJS.Require,
  module: { exports: unknown },
  file: string,
  folder: string,
) => void;

const module = { exports: {} };
(run() as ModuleFunction).call(
  module.exports,
  module.exports,
  createRequire(file),
  module,
  file,
  dirname(file),
);
