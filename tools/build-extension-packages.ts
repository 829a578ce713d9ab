/*
 * Builds packages in memory and writes them as archives beside an index of them. One part comes
 * from the compiler's declarations: they go into one shared package, and each host package gets a
 * small one that points into it. The other part is the toolkit with its bundled commands. Both are
 * made side by side and end as pairs of a manifest and its files, which buildExtensionPackages
 * gives a digest, packs and lists.
 */
import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { globSync, readFileSync } from "node:fs";
import { mkdir, mkdtempDisposable, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { basename, dirname, join, relative, resolve } from "node:path";
import { buffer } from "node:stream/consumers";
import { promisify } from "node:util";
import { gzipSync } from "node:zlib";
import { build } from "esbuild";
import { pack } from "tar-stream";
import { type PackedPackage, packedPackagesFolder } from "#extensions/toolkit/contracts.ts";
import manifest from "#package.json" with { type: "json" };

// Makes the packages that extensions are built with: the types of what they may import, and the toolkit

const hostPackages = "src/extensions/kit/page/host-packages";
const toolkit = "programs/extension-toolkit";

/** Holds the types of all host packages. They share most of them. */
const declarations = { name: "@k8sostrel/declarations", version: "1.0.0" };

/**
 * Paths within the package, with what each file has in it.
 */
type Files = Readonly<Record<string, string | Buffer>>;
type Manifest = PackedPackage["manifest"] & { readonly [key: string]: unknown };

/**
 * Where both lists name a library, the version in dependencies wins, as it is spread last.
 */
const versions: Readonly<Record<string, string>> = {
  ...manifest.devDependencies,
  ...manifest.dependencies,
};

/** Has the compiler write what our sources tell of their types, with their comments. */
const writeDeclarations = async (folder: string) => {
  // The configuration lies in a temporary folder, so paths from it must be absolute. With the
  // project as rootDir, the output keeps the sources' paths, on which collectDeclarations relies
  // to follow imports.
  const root = resolve(".");
  const configuration = join(folder, "tsconfig.json");
  await writeFile(
    configuration,
    JSON.stringify({
      extends: join(root, "tsconfig.json"),
      compilerOptions: {
        noEmit: false,
        declaration: true,
        emitDeclarationOnly: true,
        incremental: false,
        tsBuildInfoFile: null,
        rootDir: root,
        outDir: folder,
        types: [],
        typeRoots: [join(root, "node_modules/@types")],
      },
      include: [join(root, hostPackages, "public/**/index.ts"), join(root, "src/**/*.d.ts")],
    }),
  );
  await promisify(execFile)(process.execPath, [
    "node_modules/typescript/bin/tsc",
    "--project",
    configuration,
  ]).catch(({ stdout, message }) => {
    // The compiler prints its errors to stdout. The message of the failed call is only for when it
    // printed nothing.
    throw new Error(`No types for extensions: ${stdout || message}`);
  });
};

/**
 * Matches what follows from and import( in double quotes. The first group is put back unchanged,
 * the second is the name to replace.
 */
const specifiers = /((?:from|import\()\s*)"([^"]+)"/g;

/** Collects the declarations that some entry points lead to, with imports that hold anywhere. */
const collectDeclarations = (folder: string, entries: readonly string[]) => {
  const files: Record<string, string> = {};
  const libraries = new Set<string>();

  const add = (file: string) => {
    if (file in files) {
      return;
    }

    // The entry is made before the file is read, so that files which import each other find it and
    // don't go round for ever.
    files[file] = "";
    files[file] = readFileSync(join(folder, file), "utf8").replaceAll(
      specifiers,
      (_, before: string, specifier: string) => {
        if (!/^[.#]/.test(specifier)) {
          libraries.add(specifier.match(/^(?:@[^/]+\/)?[^/]+/)?.[0] ?? "");

          return `${before}"${specifier}"`;
        }

        // In src/a/b.d.ts, "#core/x.ts" leads to src/core/x.d.ts and is written as "../core/x.js".
        // TypeScript finds the declarations beside such a .js name, also where no one knows what #
        // means.
        const target = (
          specifier.startsWith("#") ? `src/${specifier.slice(1)}` : join(dirname(file), specifier)
        ).replace(/(?:\.d)?\.tsx?$/, "");
        add(`${target}.d.ts`);
        const path = relative(dirname(file), `${target}.js`);

        // relative gives "c.js" for a neighbour, which would read as a library without the "./"
        // before it.
        return `${before}"${path.startsWith(".") ? path : `./${path}`}"`;
      },
    );
  };
  entries.forEach(add);

  return { files, libraries };
};

/** The types of a library are in its package or in one of their own, and some only serve another. */
const getTypeDependencies = (libraries: ReadonlySet<string>) =>
  Object.fromEntries(
    Array.from(libraries, (name) => (versions[`@types/${name}`] ? `@types/${name}` : name))
      .filter((name) => versions[name])
      .sort()
      .map((name) => [name, `^${versions[name]}`]),
  );

const getPackagesOfTypes = async () => {
  // The folder is removed when the function ends, also after an error. By then the declarations
  // have been read into strings.
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-declarations-"));
  await writeDeclarations(folder.path);
  // Sorted, as the order of the entries decides that of the collected files, and the digest
  // depends on it.
  const entries = globSync("public/**/index.ts", { cwd: hostPackages }).sort();
  const { files, libraries } = collectDeclarations(
    folder.path,
    entries.map((entry) => join(hostPackages, entry.replace(/\.ts$/, ".d.ts"))),
  );

  return [
    {
      manifest: { ...declarations, dependencies: getTypeDependencies(libraries) },
      files,
    },
    ...entries.map((entry) => {
      // The same path leads to the package's manifest here and to its declarations in the shared
      // package, as those kept their place.
      const path = join(hostPackages, dirname(entry));
      const { name, version }: Manifest = JSON.parse(
        readFileSync(join(path, "manifest.json"), "utf8"),
      );

      return {
        manifest: {
          name,
          version,
          description: "The types of what Ostrel serves to extensions",
          types: "index.d.ts",
          dependencies: { [declarations.name]: declarations.version },
        },
        files: { "index.d.ts": `export * from "${declarations.name}/${path}/index.js";\n` },
      };
    }),
  ];
};

const getCommands = async (): Promise<Files> => {
  // Nothing is written: outdir only gives the results their names. esbuild and sass stay outside
  // the bundles, so the package has to name them as dependencies.
  const { outputFiles } = await build({
    entryPoints: globSync(`${toolkit}/package-build/ostrel-*.ts`),
    outdir: "commands",
    outExtension: { ".js": ".mjs" },
    bundle: true,
    platform: "node",
    format: "esm",
    // The extension's developer has Node.js of his own.
    target: "node20",
    external: ["esbuild", "sass"],
    banner: { js: "#!/usr/bin/env node" },
    minifySyntax: true,
    write: false,
  });

  return Object.fromEntries(
    outputFiles.map(({ path, contents }) => [`commands/${basename(path)}`, Buffer.from(contents)]),
  );
};

const getToolkitPackages = async () => {
  const commands = await getCommands();

  // The commands are named after their files, so "commands/ostrel-x.mjs" can be called as
  // "ostrel-x".
  return [
    {
      manifest: {
        name: "@k8sostrel/package-build",
        version: "1.0.0",
        description: "Checks and builds extensions of Ostrel",
        bin: Object.fromEntries(
          Object.keys(commands).map((path) => [basename(path, ".mjs"), path]),
        ),
        dependencies: {
          esbuild: `^${versions.esbuild}`,
          sass: "^1.90.0",
          typescript: `^${versions.typescript}`,
        },
      },
      files: commands,
    },
    {
      manifest: {
        name: "@k8sostrel/typescript",
        version: "1.0.0",
        description: "How TypeScript reads extensions of Ostrel",
      },
      files: Object.fromEntries(
        ["config/base.json", "modules.d.ts"].map((path) => [
          path,
          readFileSync(join(toolkit, "typescript", path)),
        ]),
      ),
    },
  ];
};

const getArchive = async (files: Files) => {
  const archive = pack();

  for (const [path, content] of Object.entries(files)) {
    // Commands must be executable, as they are started by their first line.
    const mode = path.startsWith("commands/") ? 0o755 : 0o644;
    // Package managers expect the content under a folder in the archive. The fixed time keeps that
    // of the build out of it.
    archive.entry({ name: `package/${path}`, mode, mtime: new Date(0) }, content);
  }

  // Without this the stream has no end, and reading it below would never finish.
  archive.finalize();

  return gzipSync(await buffer(archive));
};

export const buildExtensionPackages = async (resources: string): Promise<void> => {
  const output = join(resources, packedPackagesFolder);
  // Built before the old folder is removed, so a failed build leaves the earlier packages in
  // place.
  const packages = (await Promise.all([getPackagesOfTypes(), getToolkitPackages()])).flat();
  await rm(output, { recursive: true, force: true });
  await mkdir(output, { recursive: true });

  const index = await Promise.all(
    packages.map(async ({ manifest: written, files }): Promise<PackedPackage> => {
      // The digest covers the manifest and each path with its content, but not itself: it is added
      // to package.json only afterwards. It so changes with the content even where the version
      // stays 1.0.0.
      const content = JSON.stringify(written) + Object.entries(files).flat().join("\n");
      const digest = createHash("sha256").update(content).digest("hex").slice(0, 16);
      const file = `${written.name.split("/")[1]}.tgz`;
      const packageJson = JSON.stringify({ ...written, ostrelDigest: digest }, undefined, 2);
      await writeFile(
        join(output, file),
        await getArchive({ "package.json": packageJson, ...files }),
      );

      return { manifest: written, file, digest };
    }),
  );
  // Written last, so the index names only archives that are already there.
  await writeFile(join(output, "index.json"), JSON.stringify(index));
};

// Builds only when started as a program. Importing the function does nothing by itself.
if (import.meta.main) {
  await buildExtensionPackages("resources");
  console.log(await readFile(`resources/${packedPackagesFolder}/index.json`, "utf8"));
}
