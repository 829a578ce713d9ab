import { writeFile } from "node:fs/promises";
import { resolve } from "node:path";
import { build } from "esbuild";
import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";
import { getCliProgram } from "#shell/command-line/places.ts";
import { forNode } from "./for-node.ts";

/**
 * Puts the command-line client where the application looks for it: a script that has our Node.js run that
 * of the client. An executable with both in it would start no faster, and be 150 MB large.
 */
export const buildClient = async () => {
  // Windows takes nothing but such an executable, which only a packaged application for it will have.
  if (process.platform === "win32") {
    return;
  }

  const program = resolve("resources", getCliProgram(process.platform, process.arch));
  const script = `${program}.cjs`;
  await build({
    entryPoints: ["programs/ostrel-cli/ostrel-cli.ts"],
    outfile: script,
    ...forNode,
    minify: true,
  });
  await writeFile(
    program,
    `#!/bin/sh\nexec ${shellQuote(process.execPath)} ${shellQuote(script)} "$@"\n`,
    { mode: 0o755 },
  );
};
