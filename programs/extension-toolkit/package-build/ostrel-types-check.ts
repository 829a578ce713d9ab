import { execFileSync, spawnSync } from "node:child_process";
import { lstatSync, readFileSync, rmSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";

const declarations = "node_modules/@k8sostrel/declarations";

/**
 * A newer Ostrel may say more of its types under the same version, which npm keeps as it has it. Then they are
 * fetched again.
 */
const refreshDeclarations = () => {
  // A link leads into the working tree of a development build, which keeps them current itself.
  if (!lstatSync(declarations, { throwIfNoEntry: false })?.isDirectory()) {
    return;
  }

  const { ostrelDigest } = JSON.parse(readFileSync(join(declarations, "package.json"), "utf8"));
  // npm alone knows by which certificate Ostrel serves them. Where it doesn't run, what was installed is good enough.
  const { stdout: served } = spawnSync(
    "npm",
    [
      "view",
      "@k8sostrel/declarations",
      "ostrelDigest",
      "--prefer-online",
      "--fetch-retries=0",
      "--fetch-timeout=2000",
    ],
    { encoding: "utf8", shell: process.platform === "win32" },
  );

  if (!served?.trim() || served.trim() === ostrelDigest) {
    return;
  }

  console.log("Ostrel has changed since its types were installed. Fetching them again…");
  rmSync(declarations, { recursive: true });
  execFileSync("npm", ["install", "--no-audit", "--no-fund", "--prefer-online"], {
    stdio: "inherit",
    shell: process.platform === "win32",
  });
};

refreshDeclarations();

const { resolve } = createRequire(import.meta.url);
const compiler = join(dirname(resolve("typescript/package.json")), "bin/tsc");
process.exitCode =
  spawnSync(process.execPath, [compiler, "--noEmit", ...process.argv.slice(2)], {
    stdio: "inherit",
  }).status ?? 1;
