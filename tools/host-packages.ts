import { globSync } from "node:fs";
import { dirname, join, relative } from "node:path";
import type { Plugin } from "esbuild";
import type { Plugin as VitePlugin } from "vite";

const folder = join(import.meta.dirname, "../src/extensions/kit/page/host-packages");
const registrations = /\/host-packages\/registrations\.js$/;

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

/** For the bundles of windows. */
export const registerHostPackages: Plugin = {
  name: "register-host-packages",
  setup: ({ onLoad, onResolve, resolve }) => {
    // The versions for windows of modules of Node.js need more of their kind.
    onResolve({ filter: /^node:/ }, ({ path, importer, resolveDir, kind }) =>
      importer.includes("/node_modules/unenv/")
        ? resolve(`unenv/${path.replace(":", "/")}`, { resolveDir, kind })
        : undefined,
    );
    onResolve({ filter: registrations }, () => ({
      path: join(folder, "registrations.js"),
      namespace: "host-packages",
    }));
    onLoad({ filter: /./, namespace: "host-packages" }, () => ({
      contents: getRegistrations(),
      resolveDir: folder,
      loader: "js",
    }));
  },
};

// Vite looks for no file under a name like this.
const moduleInTests = "\0host-packages";

/** For tests in pages. */
export const registerHostPackagesInTests = (): VitePlugin => ({
  name: "register-host-packages",
  enforce: "pre",
  resolveId: (source) => (registrations.test(source) ? moduleInTests : undefined),
  load: (id) => (id === moduleInTests ? getRegistrations() : undefined),
});
