import { execFile } from "node:child_process";
import { mkdir, mkdtempDisposable, readFile, rename, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import { build } from "esbuild";
import { getCliProgram } from "#shell/command-line/places.ts";

/**
 * Puts the command-line client where the application looks for it: Node.js with our script in it, which
 * starts a little faster than Node.js with a script beside it, and needs nothing else.
 */
export const buildClient = async (resources = "resources") => {
  const program = join(resources, getCliProgram(process.platform, process.arch));
  const script = `${program}.cjs`;
  const { outputFiles } = await build({
    entryPoints: ["programs/ostrel-cli/ostrel-cli.ts"],
    bundle: true,
    write: false,
    platform: "node",
    format: "cjs",
    target: "node26",
    banner: { js: `// Node.js ${process.version}` },
    minify: true,
  });
  const text = outputFiles.map((file) => file.text).join("");

  // Making the program takes ten seconds, so it is only done for another script or Node.js.
  if ((await readFile(script, "utf8").catch(() => undefined)) === text) {
    return;
  }

  await mkdir(dirname(program), { recursive: true });
  await using unfinished = await mkdtempDisposable(join(resources, "unfinished-"));
  const main = join(unfinished.path, "main.cjs");
  const output = join(unfinished.path, "program");
  const configuration = join(unfinished.path, "sea.json");
  await writeFile(main, text);
  await writeFile(
    configuration,
    JSON.stringify({ main, output, disableExperimentalSEAWarning: true }),
  );
  await promisify(execFile)(process.execPath, ["--build-sea", configuration]);
  await rename(output, program);
  await rename(main, script);
};
