import { execFileSync, spawnSync } from "node:child_process";
import { lstatSync, readFileSync, rmSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";

const declarations = "node_modules/@k8sostrel/declarations";

/**
 * A newer Ostrel may say more of its types under the same version, which npm keeps as it has it. Then they are
 * fetched again.
 */
const refreshDeclarations = async () => {
  // A link leads into the working tree of a development build, which keeps them current itself.
  if (!lstatSync(declarations, { throwIfNoEntry: false })?.isDirectory()) {
    return;
  }

  const { ostrelDigest } = JSON.parse(readFileSync(join(declarations, "package.json"), "utf8"));
  const registry = execFileSync("npm", ["config", "get", "@k8sostrel:registry"], {
    encoding: "utf8",
    shell: process.platform === "win32",
  }).trim();

  try {
    const response = await fetch(new URL("@k8sostrel%2fdeclarations", registry), {
      signal: AbortSignal.timeout(2_000),
    });
    const { versions } = await response.json();
    const [served] = Object.values<{ readonly ostrelDigest?: string }>(versions);

    if (served?.ostrelDigest === undefined || served.ostrelDigest === ostrelDigest) {
      return;
    }
  } catch {
    // Ostrel doesn't run. What was installed is good enough.
    return;
  }

  console.log("Ostrel has changed since its types were installed. Fetching them again…");
  rmSync(declarations, { recursive: true });
  execFileSync("npm", ["install", "--no-audit", "--no-fund", "--prefer-online"], {
    stdio: "inherit",
    shell: process.platform === "win32",
  });
};

await refreshDeclarations();

const { resolve } = createRequire(import.meta.url);
const compiler = join(dirname(resolve("typescript/package.json")), "bin/tsc");
process.exitCode =
  spawnSync(process.execPath, [compiler, "--noEmit", ...process.argv.slice(2)], {
    stdio: "inherit",
  }).status ?? 1;
