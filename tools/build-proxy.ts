import { mkdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { build } from "esbuild";
import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";
import { forNode } from "./for-node.ts";

/**
 * Puts the program that reaches clusters among those that come with the application: a script for the shell,
 * which has our Node.js read the same file. So the digest of that one file is that of all its code.
 */
export const buildProxy = async () => {
  // Windows takes nothing but an executable, which only a packaged application for it will have.
  if (process.platform === "win32") {
    return;
  }

  const { outputFiles } = await build({
    entryPoints: ["programs/ostrel-k8s-proxy/ostrel-k8s-proxy.ts"],
    write: false,
    ...forNode,
    // Without an ending, a file of ours is taken for a module.
    format: "esm",
    minify: true,
    banner: {
      js: [
        "#!/bin/sh",
        `":" //; exec ${shellQuote(process.execPath)} "$0"`,
        'import { createRequire } from "node:module"; const require = createRequire(import.meta.url);',
      ].join("\n"),
    },
  });

  const folder = join("resources/binaries/client", process.platform, process.arch);
  const program = join(folder, "ostrel-k8s-proxy");
  const text = outputFiles[0]?.text ?? "";
  await mkdir(folder, { recursive: true });

  // The digests of all programs are made anew when one of them changes.
  if ((await readFile(program, "utf8").catch(() => "")) !== text) {
    await writeFile(program, text, { mode: 0o755 });
  }
};
