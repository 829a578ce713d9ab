import type { Plugin } from "esbuild";

const isOurs = "asked by include-modules";

/**
 * Takes libraries into the extension that are written as ES modules alone, since Ostrel loads CommonJS. The others
 * stay where npm has installed them.
 */
export const includeModules = (libraries: readonly string[]): Plugin => ({
  name: "include-modules",
  setup: ({ onResolve, resolve, esbuild }) => {
    /** Whether it is a module in the way that Ostrel finds it. */
    const isModule = async (path: string) => {
      const { metafile } = await esbuild.build({
        entryPoints: [path],
        write: false,
        metafile: true,
        logLevel: "silent",
        outdir: "/",
      });

      return Object.values(metafile.inputs).some(({ format }) => format === "esm");
    };

    onResolve({ filter: /^[^./]/ }, async ({ path, pluginData, importer, resolveDir }) => {
      const isLibrary = libraries.some((name) => path === name || path.startsWith(`${name}/`));

      if (!isLibrary || pluginData === isOurs) {
        return;
      }

      const found = await resolve(path, {
        kind: "require-call",
        importer,
        resolveDir,
        pluginData: isOurs,
      });
      const isIncluded = found.errors.length > 0 || (await isModule(found.path));

      return isIncluded ? undefined : { path, external: true };
    });
  },
});
