/*
 * Collects the modules of an extension by following the literal require calls in their sources,
 * starting at the entrypoint. A reader finds files, through a quick look into nearby folders or
 * else through enhanced-resolve, and remembers the manifest that applies to each. Readers are kept
 * by the path of package.json, so that an import which only shows up at run time can be read later
 * by the reader that the full read made. That full read therefore has to come first.
 */
import { isBuiltin } from "node:module";
import { basename, dirname, join, relative, sep } from "node:path";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { expectDefined, isDefined } from "#core/utilities/values/defined.ts";
import { type FileSystem, fsInjectable } from "#storage/file-system/main/contracts.ts";
import {
  type Destination,
  type ExtensionCode,
  type ExtensionModule,
  type Import,
  readExtensionCodeInjectable,
  readImportedModuleInjectable,
} from "../extension-code.ts";

type Manifest = {
  readonly browser?: unknown;
  readonly dependencies?: NonNullable<ExtensionModule["dependencies"]>;
};

/** Those that an import may leave out. */
const extensions = [".js", ".cjs", ".json"] as const;

/**
 * Matches only a whole literal in matching quotes. require("./parts") is found, while require("./"
 * + name) is not, because a closing parenthesis must follow the quote.
 */
const importInSource = /\brequire\(\s*(["'])([^"'\n]+)\1\s*\)/g;

const getImportsIn = (source: string): readonly string[] => [
  ...new Set(Array.from(source.matchAll(importInSource), ([, , specifier = ""]) => specifier)),
];

/** Finds and reads modules of an extension, and knows its folders as they were when it was made. */
const createReader = async (
  fs: FileSystem,
  { packageJsonPath, served }: Pick<ExtensionCode, "packageJsonPath" | "served">,
) => {
  const { default: library } = await import("enhanced-resolve");
  // Extensions may be linked. The resolver gives real paths, so the folder must be a real path
  // too, or isOwn would take the extension's own files for foreign ones.
  const folder = await fs.promises.realpath(dirname(packageJsonPath));
  const resolver = library.ResolverFactory.createResolver({
    fileSystem: new library.CachedInputFileSystem(fs, 4_000),
    extensions: [...extensions],
    conditionNames: ["browser", "require"],
    mainFields: ["browser", "main"],
    aliasFields: ["browser"],
  });
  /** What the package of each file says that has been found. */
  const manifests = new Map<string, Manifest>();
  // Holds promises rather than sets, so that lookups running at the same time share one reading of
  // a folder.
  const filesByFolder = new Map<string, Promise<ReadonlySet<string>>>();

  const listFiles = async (path: string) => {
    const entries = await fs.promises.readdir(path, { withFileTypes: true });

    // Symbolic links don't count as files here, so imports of them are left to the resolver, which
    // follows them.
    return new Set(entries.filter((entry) => entry.isFile()).map(({ name }) => name));
  };

  // For the folder /a/ext, /a/ext/dist/x.js is own, while /a/ext/node_modules/zod/index.js and
  // /a/lib/x.js, whose relative path starts with "..", are not.
  const isOwn = (path: string) => {
    const steps = relative(folder, path).split(sep);

    return steps[0] !== ".." && !steps.includes("node_modules");
  };

  const resolve = (importer: string, specifier: string) =>
    new Promise<Destination>((succeed, fail) =>
      resolver.resolve({}, dirname(importer), specifier, {}, (error, path, request) => {
        if (error) {
          const message = `Cannot find module "${specifier}"`;
          fail(Object.assign(new Error(message, { cause: error }), { code: "MODULE_NOT_FOUND" }));
        } else if (path) {
          // Object turns a missing manifest into an empty one. Having an entry at all is what lets
          // findNearby handle the imports of this file.
          manifests.set(path, Object(request?.descriptionFileData));
          succeed({ kind: "file", path });
        } else {
          // The resolver reports no error and no path when a browser field maps the file to false.
          succeed({ kind: "left-out" });
        }
      }),
    );

  /** Most imports lead to a file nearby, and asking the resolver takes most of the time. */
  const findNearby = async (importer: string, specifier: string): Promise<string | undefined> => {
    // There is none for the folder that stands as importer of the entrypoint, so the entrypoint
    // goes to the resolver.
    const manifest = manifests.get(importer);

    // Packages may name other files for windows.
    if (!/^\.\.?\//.test(specifier) || !manifest || Object(manifest.browser) === manifest.browser) {
      return;
    }

    const wanted = join(dirname(importer), specifier);
    const files = await getOrInsertWith(filesByFolder, dirname(wanted), () =>
      listFiles(dirname(wanted)).catch(() => new Set<string>()),
    );
    // The exact name comes first. "./later" tries later, later.js, later.cjs and later.json;
    // "./parts" finds nothing if parts is a folder, and the resolver then looks for its index
    // file.
    const found = ["", ...extensions].find((extension) => files.has(basename(wanted) + extension));

    if (found === undefined) {
      return;
    }

    // A file nearby is taken to belong to its importer's package, so it inherits the manifest, and
    // its own relative imports can go the short way as well.
    manifests.set(wanted + found, manifest);

    return wanted + found;
  };

  const find = async (importer: string, specifier: string): Promise<Destination> => {
    const path = await findNearby(importer, specifier);

    if (path !== undefined) {
      return { kind: "file", path };
    }

    // For a name such as "events", a file of the extension itself gets the built-in module
    // straight away. A file of a package gets it only if the resolver finds nothing.
    if (!isBuiltin(specifier)) {
      return resolve(importer, specifier);
    }

    // Packages may bring a version of it for windows.
    return isOwn(importer)
      ? { kind: "built-in" }
      : resolve(importer, specifier).catch(() => ({ kind: "built-in" }));
  };

  const read = async (path: string): Promise<ExtensionModule> => {
    const source = await fs.promises.readFile(path, "utf8");
    const { dependencies = {} } = manifests.get(path) ?? {};
    const specifiers = path.endsWith(".json")
      ? []
      : getImportsIn(source).filter((specifier) => !served.includes(specifier));
    // A failed lookup becomes an empty list, which flat removes below, so one missing import
    // doesn't fail the whole module.
    const imports = await Promise.all(
      specifiers.map((specifier) =>
        // What is missing may be wanted only where it is there.
        find(path, specifier).then(
          (destination) => [[specifier, destination] as const],
          () => [],
        ),
      ),
    );

    return {
      path,
      source,
      imports: Object.fromEntries(imports.flat()),
      ...(!isOwn(path) && { dependencies }),
    };
  };

  return { folder, find, read };
};

export const readersInjectable = make(
  "readers-of-extension-code",
  () => new Map<string, ReturnType<typeof createReader>>(),
);

export const readExtensionCodeImplementation = implement(readExtensionCodeInjectable, (di) =>
  withTryForResult(async ({ entrypoint, ...options }: ExtensionCode) => {
    const creating = createReader(di.inject(fsInjectable), options);
    // Stored before it is awaited, so that an import asked for meanwhile waits for this reader
    // instead of getting the former one.
    di.inject(readersInjectable).set(options.packageJsonPath, creating);
    const { folder, find, read } = await creating;
    const modules = new Map<string, ExtensionModule | undefined>();

    const readWithImports = async (destination: Destination): Promise<void> => {
      if (destination.kind === "file" && !modules.has(destination.path)) {
        // Keeps its place, and from being read twice.
        modules.set(destination.path, undefined);
        const module = await read(destination.path);
        modules.set(destination.path, module);
        await Promise.all(Object.values(module.imports).map(readWithImports));
      }
    };

    // The path is absolute, so the importer given here doesn't decide where it is looked for. If
    // the entrypoint can't be found, the whole read fails.
    await readWithImports(await find(folder, join(folder, entrypoint)));

    return [...modules.values()].filter(isDefined);
  }),
);

export const readImportedModuleImplementation = implement(readImportedModuleInjectable, (di) =>
  withTryForResult(async ({ packageJsonPath, importer, specifier }: Import) => {
    // Needs an earlier read of the same extension, as readers are made only there.
    const { find, read } = await expectDefined(di.inject(readersInjectable).get(packageJsonPath));
    const destination = await find(importer, specifier);

    return destination.kind === "file"
      ? { destination, module: await read(destination.path) }
      : { destination };
  }),
);
