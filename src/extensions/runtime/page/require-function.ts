/*
 * Runs an extension's modules as CommonJS and gives each a require function of its own. An import
 * is looked for among what the application serves, unless it is a path or the package brings its
 * own version, and otherwise among the modules on disk. The internal tier is decided once, before
 * the first module runs. Loaded modules, their cache and the served values belong to one call of
 * the factory, so a new installation starts without those of the last.
 */
import { getDirnameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import {
  extensionDependencyPackageJsonInjectionToken,
  fitsRange,
  importableDependencyInjectionToken,
  internalExtensionDependencyGrantInjectionToken,
  internalImportableDependencyInjectionToken,
  isOfApplicationAlone,
  modulesOfNodeForPackagesInjectionToken,
  preImportCallbackForExtensionInjectionToken,
} from "#extensions/kit/contracts.ts";
import type { Extension } from "../contracts.ts";
import {
  type Destination,
  type ExtensionModule,
  readImportedModuleInjectable,
} from "../extension-code.ts";
import { scriptsOfExtensionsInjectable, toScriptAddress } from "./error-attribution.ts";
import type { ExtensionGlobals } from "./globals.ts";
import { internalTierDecisionsInjectable } from "./internal-tier.ts";

/** An import was refused by a callback for what is imported, whose error is the cause. */
export class PreImportCallbackForExtensionError extends Error {
  override readonly name = "PreImportCallbackForExtensionError";

  /**
   * Takes over the message, so that it reads like the refusal itself, and keeps the original as
   * the cause.
   */
  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause });
  }
}

const getPackageName = (specifier: string) =>
  specifier
    .split("/")
    .slice(0, specifier.startsWith("@") ? 2 : 1)
    .join("/");

/**
 * "./a", "/a" and "C:\a" are paths. "node:fs" is not, as only a single letter may stand before the
 * colon.
 */
const isPath = (specifier: string) => /^(?:[./]|[a-z]:)/i.test(specifier);

/** Gives an extension what the application serves, and nothing for what it doesn't. */
export const getServedInjectable = make(
  "get-served-to-extension",
  (di) =>
    ({ packageJsonPath, packageJson }: Extension) => {
      // One grant that says yes is enough.
      const hasInternalTier = di
        .injectMany(internalExtensionDependencyGrantInjectionToken)
        .some((isGranted) => isGranted({ packageJsonPath, packageJson }));
      // Recorded before any import, so windows that wait for the decision get it even if the
      // extension's code fails later.
      di.inject(internalTierDecisionsInjectable).decide(packageJsonPath, hasInternalTier);

      const context = { packageJsonPath, packageJson, hasInternalTier };
      const known = new Map<string, readonly unknown[]>();

      const check = (specifier: string) => {
        const [firstSegment = ""] = specifier.split("/");

        for (const name of new Set([specifier, firstSegment])) {
          for (const callback of di.injectMany(
            preImportCallbackForExtensionInjectionToken.for(name),
          )) {
            try {
              // A callback refuses by throwing, and what it returns is ignored. The first refusal
              // ends the import.
              callback(context, specifier);
            } catch (error) {
              throw new PreImportCallbackForExtensionError(error);
            }
          }
        }
      };

      return (specifier: string): readonly unknown[] =>
        getOrInsertWith(known, specifier, () => {
          // Comes before the lookup, so that nothing is injected for an import that is refused.
          check(specifier);

          // Public registrations come first and require takes the first entry, so a public one
          // wins over an internal one.
          return [
            ...di.injectMany(importableDependencyInjectionToken.for(specifier)),
            ...(hasInternalTier
              ? di.injectMany(internalImportableDependencyInjectionToken.for(specifier))
              : []),
          ];
        });
    },
);

/** Whether a package needs another version of a library than the application has, and so gets its own. */
export const bringsItsOwnInjectable = make(
  "brings-its-own-library",
  (di) => (dependencies: ExtensionModule["dependencies"], specifier: string) => {
    // Ranges are declared per package, so "kit/page" is judged by the range given for "kit".
    const name = getPackageName(specifier);
    const range = dependencies?.[name];

    // With "^2.0.0" declared and 1.4.0 in the application, the package gets its own copy. Without
    // a declared range, or without a registered version to compare, the answer is false and
    // require asks for what is served.
    return (
      range !== undefined &&
      !isOfApplicationAlone(name) &&
      di
        .injectMany(extensionDependencyPackageJsonInjectionToken.for(specifier))
        .some(({ version }) => !fitsRange(version, range))
    );
  },
);

type CommonJsModule = {
  readonly id: string;
  readonly filename: string;
  exports: unknown;
  loaded: boolean;
};

type ModuleFunction = (
  this: unknown,
  exports: unknown,
  require: unknown,
  module: CommonJsModule,
  fileName: string,
  folder: string,
) => void;

/**
 * Makes what runs an extension's modules, each as a function of its own, with the extension's globals in the
 * place of the window's. Modules may declare variables of the same names.
 */
const getModuleFunction = (
  { path, source }: ExtensionModule,
  { names, values }: ExtensionGlobals,
): ModuleFunction => {
  // The outer function takes the globals as parameters, so names has to list them in the order of
  // values. The inner one gives the module a scope of its own, where declaring a global's name
  // with let or const is no clash. The source starts on the first line, so line numbers in traces
  // match the file; a byte order mark and the text of a "#!" line are cut, but the line break
  // stays. The closing brackets stand on a new line, or a comment at the end of the source would
  // swallow them.
  const code = [
    `(function (${names}) { return (function (exports, require, module, __filename, __dirname) {${source.replace(/^\uFEFF?(?:#!.*)?/, "")}`,
    "}) })",
    `//# sourceURL=${toScriptAddress(path)}`,
  ].join("\n");

  try {
    // As a script of its own, so that traces name the file.
    // biome-ignore lint/security/noGlobalEval: it is what an extension is for that its code runs
    return globalThis.eval(code)(...values);
  } catch (error) {
    // The trace of what can't be read doesn't name it: a library written as ES modules, for example.
    throw new SyntaxError(`${formatUnknownError(error)} (in ${path})`, { cause: error });
  }
};

/** The function by which an extension imports, at its entry point. */
export const requireFunctionFactoryInjectable = make("require-function-factory", (di) => {
  const scripts = di.inject(scriptsOfExtensionsInjectable);
  const getServedFor = di.inject(getServedInjectable);
  const bringsItsOwn = di.inject(bringsItsOwnInjectable);
  const readImportedModule = di.inject(readImportedModuleInjectable);
  const getDirname = di.inject(getDirnameOfPathInjectionToken);

  return (extension: Extension, code: readonly ExtensionModule[], globals: ExtensionGlobals) => {
    const { packageJsonPath } = extension;
    const getServed = getServedFor(extension);
    const modules = new Map(code.map((module) => [module.path, module]));
    const cache: Record<string, CommonJsModule> = {};

    const findOnDisk = (importer: ExtensionModule, specifier: string): Destination => {
      const foreseen = importer.imports[specifier];

      if (foreseen) {
        return foreseen;
      }

      // Reached only for an import that was not resolved beforehand.
      const found = readImportedModule({ packageJsonPath, importer: importer.path, specifier });

      // The reader may also answer with a promise, but require has to return its value at once.
      if (found instanceof Promise) {
        throw new TypeError("Windows import synchronously");
      }

      if (!found.isOk) {
        throw found.error;
      }

      const { destination, module } = found.value;

      // Has to be in the map before the destination is returned, because load gets its module from
      // there by path.
      if (module) {
        modules.set(module.path, module);
      }

      return destination;
    };

    const importBuiltIn = (importer: ExtensionModule, specifier: string): unknown => {
      // "node:fs" and "fs" are looked up under the same name.
      const name = specifier.replace(/^node:/, "");
      // A module without a dependencies record gets an empty list, so for it any built-in ends in
      // the error below.
      const forPackages: Readonly<Record<string, unknown>> = importer.dependencies
        ? di.inject(modulesOfNodeForPackagesInjectionToken)
        : {};

      // Asks for own keys, so that a name like "constructor" doesn't find an inherited member.
      if (Object.hasOwn(forPackages, name)) {
        return forPackages[name];
      }

      throw new Error(
        `Ostrel offers extensions no module of Node.js, and "${specifier}" is one: what an extension does, it does through what Ostrel offers.`,
      );
    };

    const load = (module: ExtensionModule): unknown => {
      const { path, source } = module;
      const known = cache[path];

      if (known) {
        return known.exports;
      }

      const loading: CommonJsModule = { id: path, filename: path, exports: {}, loaded: false };
      // Cached before the code runs, which is what ends circular imports: if a requires b and b
      // requires a, b gets the exports that a has filled so far instead of starting a again.
      cache[path] = loading;

      try {
        if (path.endsWith(".json")) {
          loading.exports = JSON.parse(source);
        } else {
          // Noted before the code runs, so that an error thrown while it loads can already be
          // matched to the extension by its script address.
          scripts.set(toScriptAddress(path), packageJsonPath);
          getModuleFunction(module, globals).call(
            loading.exports,
            loading.exports,
            getRequireFunction(module),
            loading,
            path,
            getDirname(path),
          );
        }
      } catch (error) {
        // Without this, the next import would get the half-filled exports of a module that failed.
        // Now it runs the module again and meets the error itself.
        delete cache[path];
        throw error;
      }

      loading.loaded = true;

      // Read from the module object at the end, as the code may have replaced module.exports as a
      // whole.
      return loading.exports;
    };

    const getRequireFunction = (importer: ExtensionModule) => {
      const requireFunction = (specifier: string): unknown => {
        if (!isPath(specifier) && !bringsItsOwn(importer.dependencies, specifier)) {
          const served = getServed(specifier);

          // The length decides, not the value, so a served value that is falsy still counts. An
          // empty list means the application doesn't serve it, and the search goes on among the
          // modules on disk.
          if (served.length > 0) {
            return served[0];
          }
        }

        const destination = findOnDisk(importer, specifier);

        switch (destination.kind) {
          case "built-in":
            return importBuiltIn(importer, specifier);
          case "left-out":
            return {};
          case "file":
            // Relies on the module being in the map, either from the code handed in or added by
            // findOnDisk just before.
            return load(modules.get(destination.path) as ExtensionModule);
        }
      };

      const resolve = (specifier: string): string => {
        // Looks on disk even for what the application serves, and runs nothing. A destination that
        // is not a file gives back the specifier unchanged.
        const destination = findOnDisk(importer, specifier);

        return destination.kind === "file" ? destination.path : specifier;
      };

      // The cache is the same object for all modules of the extension, so deleting an entry makes
      // the next require of that path run the module again.
      return Object.assign(requireFunction, { resolve, cache });
    };

    /** The exports of the entry point, which is the first of the modules. */
    return { loadEntrypoint: () => load(expectDefined(code[0])) };
  };
});
