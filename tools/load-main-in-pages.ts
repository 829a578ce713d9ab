import { defineEnv } from "unenv";
import type { Plugin } from "vite";

/** What stands in pages for the modules of Node.js, by their names. */
const nodeModules: Readonly<Record<string, string>> = defineEnv({ nodeCompat: true }).env.alias;

const isOfMain = (path = "") => /\/src\/.*\/main\/.*\.ts/.test(path);
const onlyInMain = "\0only-in-main:";

/**
 * Lets tests load code of main in a page, to try out a feature as a whole. Of the libraries that only main
 * uses nothing is there but the names: who calls one fails.
 */
export const loadMainInPages = (): Plugin => {
  let librariesOfPages: readonly string[] = [];

  return {
    name: "load-main-in-pages",
    enforce: "pre",

    config: () => ({
      resolve: { alias: nodeModules },
      optimizeDeps: { include: [...Object.values(nodeModules), "memfs"] },
    }),

    configResolved: ({ optimizeDeps }) => {
      librariesOfPages = optimizeDeps.include ?? [];
    },

    resolveId: (source, importer) =>
      isOfMain(importer) &&
      /^[@\w]/.test(source) &&
      (source === nodeModules["node:module"] || !librariesOfPages.includes(source))
        ? `${onlyInMain}${source}`
        : undefined,

    load: async (id) => {
      if (!id.startsWith(onlyInMain)) {
        return;
      }

      const library = id.slice(onlyInMain.length);

      if (library === nodeModules["node:module"]) {
        // Tests get their files in memory this way.
        return `import * as memfs from "memfs"; export const createRequire = () => () => memfs;`;
      }

      const names = Object.keys(await import(library)).filter((name) => /^\w+$/.test(name));
      const failure = `"${library}" is not there in pages. vitest.config.ts lists what is.`;

      return [
        `function fail() { throw new Error(${JSON.stringify(failure)}); }`,
        `export { ${names.map((name) => `fail as ${name}`)} };`,
      ].join("\n");
    },

    // No globals, for code of windows would find them too.
    transform: (code, id) =>
      isOfMain(id)
        ? `import process from "node:process"; import { Buffer } from "node:buffer"; ${code}`
        : undefined,
  };
};
