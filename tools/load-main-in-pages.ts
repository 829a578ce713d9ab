import { defineEnv } from "unenv";
import type { Plugin } from "vite";

/** What stands in pages for the modules of Node.js, by their names. */
const nodeModules: Readonly<Record<string, string>> = defineEnv({ nodeCompat: true }).env.alias;

/** "node:fs/promises" for what stands in its place. */
const getNodeModule = (standIn: string) =>
  Object.keys(nodeModules).find(
    (name) => name.startsWith("node:") && nodeModules[name] === standIn,
  );

/** What pages have of a library that main imports, and the names that it exports. */
const getStandIn = async (library: string): Promise<{ code: string; names: readonly string[] }> => {
  if (library === nodeModules["node:module"]) {
    // Tests get their files in memory this way.
    return {
      code: `import * as memfs from "memfs"; export const createRequire = () => () => memfs;`,
      names: ["createRequire"],
    };
  }

  return getNodeModule(library)
    ? {
        code: `export * from "${library}"; export { default } from "${library}";`,
        names: Object.keys(await import(library)),
      }
    : { code: "", names: [] };
};

const isOfMain = (path = "") => /\/src\/.*\/main\/.*\.ts/.test(path);
const onlyInMain = "\0only-in-main:";

/**
 * Lets tests load code of main in a page, to try out a feature as a whole. Of the libraries that only main
 * uses, and of what stand-ins for Node.js lack, nothing is there but the names: who calls one fails.
 */
export const loadMainInPages = (): Plugin => {
  let librariesOfPages: readonly string[] = [];

  return {
    name: "load-main-in-pages",
    enforce: "pre",

    config: () => ({
      resolve: { alias: nodeModules },
      optimizeDeps: {
        include: [...Object.values(nodeModules), "memfs"],
        // Else Vite gives the stand-ins to main before `resolveId` is asked.
        exclude: Object.keys(nodeModules).filter((name) => name.startsWith("node:")),
      },
    }),

    configResolved: ({ optimizeDeps }) => {
      librariesOfPages = optimizeDeps.include ?? [];
    },

    resolveId: (source, importer) =>
      isOfMain(importer) &&
      /^[@\w]/.test(source) &&
      // Node.js opens the terminal when all names of this one are read.
      source !== nodeModules["node:process"] &&
      (getNodeModule(source) || !librariesOfPages.includes(source))
        ? `${onlyInMain}${source}`
        : undefined,

    load: async (id) => {
      if (!id.startsWith(onlyInMain)) {
        return;
      }

      const library = id.slice(onlyInMain.length);
      const { code, names } = await getStandIn(library);
      const name = getNodeModule(library) ?? library;
      const missingNames = Object.keys(await import(name)).filter(
        (each) => /^\w+$/.test(each) && !names.includes(each),
      );
      const failure = `This part of "${name}" is not there in pages. vitest.config.ts lists what is.`;

      return [
        code,
        `const fail = () => { throw new Error(${JSON.stringify(failure)}); };`,
        "const get = (target, name) => name in target ? target[name] : fail();",
        "const missing = new Proxy(function () { fail(); }, { get });",
        `export { ${missingNames.map((each) => `missing as ${each}`)} };`,
      ].join("\n");
    },

    // No globals, for code of windows would find them too.
    transform: (code, id) =>
      isOfMain(id)
        ? `import process from "node:process"; import { Buffer } from "node:buffer"; ${code}`
        : undefined,
  };
};
