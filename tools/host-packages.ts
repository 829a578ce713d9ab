import { globSync, readFileSync } from "node:fs";
import { basename, dirname, join, relative } from "node:path";
import type { Plugin } from "esbuild";
import type { Plugin as VitePlugin } from "vite";

const folder = join(import.meta.dirname, "../src/extensions/kit/page/host-packages");
const generated = /\/host-packages\/(?:registrations|teaching)\.js$/;

const declarationByTier: Readonly<Record<string, string>> = {
  public: "asExtensionDependency",
  internal: "asInternalExtensionDependency",
  "development-only": "asExtensionDependencyForDevelopmentOnly",
};

/** "@k8sostrel/table-contracts" is registered by `tableContractsAsExtensionDependencyInjectable`. */
const getExportName = (name: string) => {
  const words = name
    .replace(/^@[^/]+\//, "")
    .replaceAll(/[-/]+(\w)/g, (_, letter) => letter.toUpperCase());

  return `${words}AsExtensionDependencyInjectable`;
};

const toImport = (...path: readonly string[]) => JSON.stringify(join(folder, ...path));

/** A module that registers each folder as the host package of its name, in the tier that it lies in. */
const getRegistrations = () => {
  const modules = globSync("*/**/index.ts", { cwd: folder })
    .sort()
    .map((file, index) => {
      const packageFolder = dirname(file);
      const [tier = ""] = packageFolder.split("/");
      const name = relative(tier, packageFolder);

      return [
        `import * as exports${index} from ${toImport(file)};`,
        `import packageJson${index} from ${toImport(packageFolder, "manifest.json")};`,
        `export const ${getExportName(name)} = ${declarationByTier[tier]}({ packageJson: packageJson${index}, exports: exports${index} });`,
      ].join("\n");
    });

  return [
    `import { ${Object.values(declarationByTier)} } from ${toImport("../../contracts.ts")};`,
    ...modules,
  ].join("\n");
};

const readText = (...path: readonly string[]) => readFileSync(join(folder, ...path), "utf8");

/** An instruction stands beside its package as it is written for developers: a title, a quoted line, and the rest. */
const parseInstruction = (text: string) => {
  const [, title, description, body] = text.match(/^# (.+)\n\n> (.+)\n\n([\s\S]*)$/) ?? [];

  if (title === undefined) {
    throw new Error(`An instruction begins otherwise than "# Title" and "> Description":\n${text}`);
  }

  return { title, description, body };
};

/** The lessons for developers: the packages that there are, and how to use what is in them. */
export const readTeaching = () => {
  const hostPackages = globSync("*/**/manifest.json", { cwd: folder })
    .sort()
    .map((file) => {
      const { name, version } = JSON.parse(readText(file));

      return { name, version, tier: file.split("/")[0], folder: dirname(file) };
    });

  return {
    hostPackages: hostPackages.map(({ name, version, tier }) => ({ name, version, tier })),
    instructions: hostPackages.flatMap(({ name, version, folder: packageFolder }) =>
      globSync(`${packageFolder}/*.md`, { cwd: folder })
        .sort()
        .map((file) => ({
          id: basename(file, ".md"),
          package: { name, version },
          ...parseInstruction(readText(file)),
        })),
    ),
  };
};

const getModule = (path: string) =>
  path.endsWith("teaching.js")
    ? `export default ${JSON.stringify(readTeaching())};`
    : getRegistrations();

/** Registers the host packages in the bundles of windows. */
export const registerHostPackages: Plugin = {
  name: "register-host-packages",
  setup: ({ onLoad, onResolve, resolve }) => {
    // The versions for windows of modules of Node.js need more of their kind.
    onResolve({ filter: /^node:/ }, ({ path, importer, resolveDir, kind }) =>
      importer.includes("/node_modules/unenv/")
        ? resolve(`unenv/${path.replace(":", "/")}`, { resolveDir, kind })
        : undefined,
    );
    onResolve({ filter: generated }, ({ path }) => ({
      path: join(folder, basename(path)),
      namespace: "host-packages",
    }));
    onLoad({ filter: /./, namespace: "host-packages" }, ({ path }) => ({
      contents: getModule(path),
      resolveDir: folder,
      loader: "js",
    }));
  },
};

// Vite looks for no file under a name like this.
const moduleInTests = "\0host-packages/";

/** Registers the host packages in the pages of tests. */
export const registerHostPackagesInTests = (): VitePlugin => ({
  name: "register-host-packages",
  enforce: "pre",
  resolveId: (source) =>
    generated.test(source) ? `${moduleInTests}${basename(source)}` : undefined,
  load: (id) => (id.startsWith(moduleInTests) ? getModule(id) : undefined),
});
