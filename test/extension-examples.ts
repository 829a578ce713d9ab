/*
 * Prepares folders in which extensions can be compiled, and takes example code out of Markdown
 * instructions. The application's own packages are unpacked from their archives, while other
 * libraries are linked from the repository's `node_modules`. Type checking expects a folder with
 * one subfolder for each extension, beside the `node_modules` that they share.
 */
import { execFile } from "node:child_process";
import { mkdir, readdir, readFile, symlink, writeFile } from "node:fs/promises";
import { dirname, join, resolve } from "node:path";
import { promisify } from "node:util";
import type { PackedPackage } from "#extensions/toolkit/contracts.ts";

const run = promisify(execFile);
const packages = "resources/extension-packages";

const link = async (name: string, folder: string) => {
  const path = join(folder, "node_modules", name);
  await mkdir(dirname(path), { recursive: true });
  await symlink(resolve("node_modules", name), path);
};

/** Installs what extensions are built with, as npm would from the application. */
export const installToolkit = async (folder: string): Promise<void> => {
  const index: readonly PackedPackage[] = JSON.parse(
    await readFile(join(packages, "index.json"), "utf8"),
  );
  // A set, because several packages can depend on the same library, and a second link at the same
  // path would fail.
  const libraries = new Set(["react", "mobx", "mobx-react", "@types/react-dom", "typescript"]);

  for (const { manifest, file } of index) {
    const target = join(folder, "node_modules", manifest.name);
    await mkdir(target, { recursive: true });
    // Archives made by npm hold everything in one top folder, which is dropped here so that
    // `package.json` lies directly in the target.
    await run("tar", ["-xzf", join(packages, file), "--strip-components", "1", "-C", target]);
    const { dependencies = {}, bin = {} } = manifest as {
      dependencies?: Record<string, string>;
      bin?: Record<string, string>;
    };
    const commands = join(folder, "node_modules/.bin");
    await mkdir(commands, { recursive: true });

    for (const [name, path] of Object.entries(bin)) {
      await symlink(join(target, path), join(commands, name));
    }

    for (const name of Object.keys(dependencies)) {
      // Packages of this scope come from the archives, so they must not be linked as well.
      if (!name.startsWith("@k8sostrel/") && name !== "sass") {
        libraries.add(name);
      }
    }
  }

  await Promise.all(Array.from(libraries, (name) => link(name, folder)));
};

export type Example = { readonly instruction: string; readonly code: string };

/** The examples of the instructions in a folder. Each is a whole module. */
export const readExamples = async (folder: string): Promise<readonly Example[]> => {
  const files = (await readdir(folder)).filter((name) => name.endsWith(".md"));
  const texts = await Promise.all(files.map((name) => readFile(join(folder, name), "utf8")));

  // `Promise.all` keeps the order, so the index of a text is also that of its file. Only fences
  // that open with exactly `tsx` at the start of a line count as examples.
  return texts.flatMap((text, index) =>
    Array.from(text.matchAll(/^```tsx\n([\s\S]*?)^```/gm), ([, code = ""]) => ({
      instruction: (files[index] ?? "").replace(/\.md$/, ""),
      code,
    })),
  );
};

const configuration = {
  extends: "@k8sostrel/typescript/config/base.json",
  include: ["./*/src/**/*.ts", "./*/src/**/*.tsx"],
};

/** Gives what the compiler has to say of all extensions in a folder. */
export const checkTypes = async (folder: string): Promise<string> => {
  await writeFile(join(folder, "tsconfig.json"), JSON.stringify(configuration));

  // The compiler exits with an error code when it finds mistakes, which rejects the promise. Its
  // report is then in `stdout`, so an empty text means that the types are right.
  return run(process.execPath, [resolve("node_modules/typescript/bin/tsc"), "--noEmit"], {
    cwd: folder,
  }).then(
    () => "",
    ({ stdout }) => stdout,
  );
};
