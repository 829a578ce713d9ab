import { memoize } from "es-toolkit";
import type { BuildOptions, Plugin } from "esbuild";

const isOurs = "asked by include-modules";

/**
 * Takes libraries into the extension that are written as ES modules alone, or need others that are, since Ostrel
 * loads CommonJS. The rest stays where npm has installed it.
 */
export const includeModules = (libraries: readonly string[]): Plugin => ({
  name: "include-modules",
  setup: ({ onResolve, resolve, esbuild, initialOptions }) => {
    const {
      platform = "browser",
      conditions = [],
      mainFields = [],
      external = [],
    } = initialOptions;

    /** Whether there are modules in a file, or in all that it needs, in the way that Ostrel finds them. */
    const hasModules = async (path: string, options: BuildOptions = {}) => {
      const { metafile } = await esbuild.build({
        ...options,
        entryPoints: [path],
        write: false,
        metafile: true,
        logLevel: "silent",
        outdir: "/",
      });

      return Object.values(metafile.inputs).some(({ format }) => format === "esm");
    };

    const needsModules = memoize((path: string) =>
      hasModules(path, { bundle: true, platform, conditions, mainFields, external }).catch(
        // It also needs Node.js, of which Ostrel has some only for libraries outside.
        () => false,
      ),
    );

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
      const isIncluded =
        found.errors.length > 0 ||
        (await hasModules(found.path)) ||
        (await needsModules(found.path));

      return isIncluded ? undefined : { path, external: true };
    });
  },
});
