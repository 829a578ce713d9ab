/*
 * Puts versions of extensions on the disk and removes them, each in a folder of its own below that
 * of its package. A version is made in two steps: it is unpacked first, then its dependencies are
 * installed into the same folder. Both load the archives into a cache beside that folder, within
 * the limits of `withDownloads`, and then unpack offline from the cache. If either step fails
 * after it has begun to write, the version's folder is removed, so no half-made version stays.
 * Most functions hand back a failure as a result with its text.
 */
import { readdir, readFile, rm, rmdir, stat, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import type Arborist from "@npmcli/arborist";
import { limitAsync, sortBy, sum } from "es-toolkit";
import { valid } from "semver";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isOfApplicationAlone } from "#extensions/kit/contracts.ts";
import { isPackageName } from "#extensions/registry/contracts.ts";
import { registryOptionsInjectionToken } from "#extensions/registry/main/contracts.ts";
import {
  getPathOfVersionInjectable,
  installDependenciesOfVersionInjectable,
  listVersionsInjectable,
  type NamedVersion,
  removeAllVersionsButInjectable,
  removeOtherVersionsInjectable,
  removePackageInjectable,
  removeVersionInjectable,
  unpackVersionInjectable,
} from "../versions-on-disk.ts";
import { withDownloads } from "./downloads.ts";
import { reservedExtensionsInjectable } from "./reservations.ts";

export const rootOfVersionsInjectable = make("root-of-public-extension-versions", async (di) =>
  join(await di.inject(directoryForUserDataInjectionToken), "public-extensions"),
);

/** No name of a package has a plus. */
const toFolderName = (name: string) => {
  // The name becomes part of a path that is later removed with all it holds, so anything else is
  // refused before a path is made of it.
  if (!isPackageName(name)) {
    throw new Error(`"${name}" is no name of a package`);
  }

  return name.replace("/", "+");
};

const toVersionFolderName = (version: string) => {
  // `valid` gives the plain form of a version, or null. "v1.0.0" would come back as "1.0.0" and is
  // refused, so a version has only one possible folder.
  if (valid(version) !== version) {
    throw new Error(`"${version}" is no version`);
  }

  return version;
};

export const getFolderOfVersionInjectable = make(
  "get-folder-of-public-extension-version",
  (di) =>
    async ({ name, version }: NamedVersion): Promise<string> =>
      join(
        await di.inject(rootOfVersionsInjectable),
        toFolderName(name),
        toVersionFolderName(version),
      ),
);

/**
 * Turns a rejection into an error result with its text, and drops whatever the work returns. The
 * `await` inside has to stay, as otherwise the rejection would get past the `catch`.
 */
const orReason =
  <Arguments extends readonly unknown[]>(work: (...args: Arguments) => Promise<unknown>) =>
  async (...args: Arguments): Promise<Result<undefined, string>> => {
    try {
      await work(...args);

      return result.ok();
    } catch (error) {
      return result.error(formatUnknownError(error));
    }
  };

/**
 * With `force`, a path that doesn't exist is no failure, so callers needn't look first.
 */
const remove = (path: string) => rm(path, { recursive: true, force: true, maxRetries: 3 });

/** What lay beside a version while it was made, and the package's folder if nothing has come of it. */
const removeTraces = async (cache: string) => {
  // The cache lies in the package's folder, so it must be gone before `rmdir` can find that folder
  // empty.
  await remove(cache);
  // It refuses as long as there is anything.
  await rmdir(dirname(cache)).catch(noop);
};

/**
 * Only builds the path. Whether the version is there is not looked up.
 */
export const getPathOfVersionImplementation = implement(
  getPathOfVersionInjectable,
  (di) => async (version) =>
    join(await di.inject(getFolderOfVersionInjectable)(version), "package.json"),
);

/** Packages come from the registry alone. What they would bring from elsewhere, nobody has checked. */
const onlyFromRegistry = {
  allowGit: "none",
  allowRemote: "none",
  allowFile: "none",
  allowDirectory: "none",
  ignoreScripts: true,
};

export const unpackVersionImplementation = implement(unpackVersionInjectable, (di) =>
  orReason(async (version, integrity) => {
    // The cache lies beside this folder and not in it, so removing or measuring the version leaves
    // the cache out.
    const folder = await di.inject(getFolderOfVersionInjectable)(version);
    const cache = `${folder}.cache`;

    // Comes before anything is removed, so that a version already on the disk survives this
    // refusal.
    if (!integrity) {
      throw new Error("the registry has no checksum of it");
    }

    const { default: pacote } = await import("pacote");
    const spec = `${version.name}@${version.version}`;
    // The restrictions are spread after the registry's options, and so win over them.
    const options = {
      ...di.inject(registryOptionsInjectionToken),
      ...onlyFromRegistry,
      cache,
      integrity,
    };
    // Clears what an earlier attempt has left, so that no old files mix with the new ones.
    await remove(folder);

    try {
      // Asks for the manifest to learn the archive's address, then streams the archive into the
      // cache while its unpacked size is counted from 0. Too much data or silence ends it here,
      // before anything is written to the version's folder.
      const resolved = await withDownloads(0, async ({ fetch, signal }) => {
        const { _resolved: address } = await pacote.manifest(spec, {
          ...options,
          signal,
        } as object);
        await fetch(spec, { ...options, resolved: address });

        return address;
      });
      // Offline, so it can only take what the cache holds. It no longer waits for the registry,
      // and so needs no watch over silence.
      await pacote.extract(spec, folder, { ...options, resolved, offline: true });
    } catch (error) {
      // Must happen before the traces are removed below, or the package's folder would not be
      // empty and would stay behind.
      await remove(folder);
      throw error;
    } finally {
      await removeTraces(cache);
    }
  }),
);

type Dependencies = Readonly<Record<string, string>>;

/** What a package needs beyond what the application serves. */
const withoutServed = <Manifest extends object>(manifest: Manifest): Manifest => {
  // Leaves `undefined` as it is, for manifests that have no such field.
  const without = (dependencies: Dependencies | undefined) =>
    dependencies &&
    Object.fromEntries(
      Object.entries(dependencies).filter(([name]) => !isOfApplicationAlone(name)),
    );
  const { dependencies, optionalDependencies } = manifest as {
    readonly dependencies?: Dependencies;
    readonly optionalDependencies?: Dependencies;
  };

  return {
    ...manifest,
    dependencies: without(dependencies),
    optionalDependencies: without(optionalDependencies),
  };
};

/** Lets the library see no dependency that is served, at any depth. It keeps the very object that it gives. */
class PackagesWithoutServed extends Map<string, { versions?: Record<string, object> }> {
  readonly #hear: () => void;

  constructor(hear: () => void) {
    // Takes no entries, because `Map` would call `set` for them before `#hear` is there.
    super();
    this.#hear = hear;
  }

  /**
   * Changes the document in place, because the library goes on with the object that it passed in,
   * and a trimmed copy in the map would not reach it. Each document that arrives is also a sign of
   * life from the registry.
   */
  override set(key: string, document: { versions?: Record<string, object> }) {
    this.#hear();
    document.versions = Object.fromEntries(
      Object.entries(document.versions ?? {}).map(([version, manifest]) => [
        version,
        withoutServed(manifest),
      ]),
    );

    return super.set(key, document);
  }
}

/** Not what is only for other systems, nor what comes within another package. */
const isUnpacked = (node: Arborist.Node & { readonly inert?: boolean }): boolean =>
  Boolean(node.resolved) && !node.inert && !node.inBundle;

/**
 * Adds up the sizes of the files at all depths. Links are not counted, as `isFile` is false for
 * them.
 */
const getSizeOfFolder = async (folder: string): Promise<number> => {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const sizes = await Promise.all(
    entries
      .filter((entry) => entry.isFile())
      .map(async ({ parentPath, name }) => (await stat(join(parentPath, name))).size),
  );

  return sum(sizes);
};

/**
 * Trims package.json to what is not served, lets Arborist plan the tree, loads the archives under
 * the limits, has the tree written offline, and puts the published package.json back. The version
 * must have been unpacked before.
 */
export const installDependenciesOfVersionImplementation = implement(
  installDependenciesOfVersionInjectable,
  (di) =>
    orReason(async (version) => {
      const folder = await di.inject(getFolderOfVersionInjectable)(version);
      const path = join(folder, "package.json");
      // Kept as text, so that the very same content can be written back at the end. It is read
      // outside the `try`: if there is no such file, the folder is left as it is.
      const published = await readFile(path, "utf8");
      const cache = `${folder}.cache`;

      try {
        const { dependencies, optionalDependencies } = withoutServed(JSON.parse(published));

        // If everything needed is served, the work ends here with package.json untouched.
        // Spreading a missing field adds nothing.
        if (Object.keys({ ...dependencies, ...optionalDependencies }).length === 0) {
          return;
        }

        // The library goes by the file.
        await writeFile(path, JSON.stringify({ dependencies, optionalDependencies }));
        // A lock file that came with the package could bring in versions and served packages that
        // the trimmed file leaves out.
        await rm(join(folder, "npm-shrinkwrap.json"), { force: true });
        const { default: Arborist } = await import("@npmcli/arborist");
        // Peer dependencies stay out of the tree with `legacyPeerDeps`, and no lock file is used
        // or written.
        const options = {
          ...di.inject(registryOptionsInjectionToken),
          ...onlyFromRegistry,
          path: folder,
          cache,
          legacyPeerDeps: true,
          packageLock: false,
          audit: false,
          fund: false,
        };
        // The count starts at what the extension itself takes, so the limit holds for both
        // together: after an extension of 100 MB, 200 MB are left for its dependencies.
        const idealTree = await withDownloads(
          await getSizeOfFolder(folder),
          async ({ signal, hear, fetch }) => {
            const packumentCache = new PackagesWithoutServed(hear);
            // Only plans. It asks the registry for documents, but puts no package into the folder
            // yet.
            const planned = await new Arborist({
              ...options,
              packumentCache,
              signal,
            } as object).buildIdealTree();
            // At most five archives are loaded at once. It goes by `packageName`, as a dependency
            // may be installed under another name than the one it has in the registry.
            const fetchNode = limitAsync(
              ({ packageName, version: wanted, resolved, integrity }: Arborist.Node) =>
                fetch(`${packageName}@${wanted}`, { ...options, resolved, integrity } as object),
              5,
            );
            // The first failure rejects this, and with it `withDownloads`, which then aborts the
            // other downloads.
            await Promise.all([...planned.inventory.values()].filter(isUnpacked).map(fetchNode));

            return planned;
          },
        );
        // A second Arborist gets the finished plan and finds the archives in the cache. With
        // `save: false` it leaves package.json to the next step.
        await new Arborist({ ...options, idealTree, offline: true } as object).reify({
          save: false,
          omit: ["dev"],
        } as object);
        await writeFile(path, published);
      } catch (error) {
        // Takes the unpacked extension along too, because its package.json may still be the
        // trimmed one. It has to be unpacked anew before another try.
        await remove(folder);
        throw error;
      } finally {
        await removeTraces(cache);
      }
    }),
);

/**
 * Succeeds as well if the version isn't there. The package's folder stays, even when it is empty
 * then.
 */
export const removeVersionImplementation = implement(removeVersionInjectable, (di) =>
  orReason(async (version) => remove(await di.inject(getFolderOfVersionInjectable)(version))),
);

/** Whatever else lies in the folder of a package. */
const removeBeside = async (folder: string, kept: string | undefined) => {
  // A folder that doesn't exist counts as empty.
  for (const name of await readdir(folder).catch(() => [])) {
    if (name !== kept) {
      await remove(join(folder, name));
    }
  }
};

export const removeOtherVersionsImplementation = implement(removeOtherVersionsInjectable, (di) =>
  orReason(async (version) => {
    // The name of the version's folder is what stays. Other versions go, and so does any cache.
    const folder = await di.inject(getFolderOfVersionInjectable)(version);
    await removeBeside(dirname(folder), basename(folder));
  }),
);

export const listVersionsImplementation = implement(listVersionsInjectable, (di) => async () => {
  const root = await di.inject(rootOfVersionsInjectable);

  // Finds at most one version for each package: of those that have a package.json, the one whose
  // folder was created first. If 1.0.0 was put there before 1.1.0, it gives 1.0.0.
  const findFirst = async (folder: string): Promise<readonly NamedVersion[]> => {
    const name = folder.replace("+", "/");
    // Passes over entries whose names are no versions.
    const versions = (await readdir(join(root, folder))).filter((each) => valid(each) === each);
    // A package.json that is missing or can't be read gives `undefined`, not a rejection, so one
    // broken version doesn't spoil the whole list.
    const found = await Promise.all(
      versions.map(async (version) => ({
        named: { name, version },
        since: (await stat(join(root, folder, version))).birthtimeMs,
        isWhole: await readFile(join(root, folder, version, "package.json")).then(Boolean, noop),
      })),
    );

    return sortBy(
      found.filter(({ isWhole }) => isWhole),
      ["since"],
    )
      .slice(0, 1)
      .map(({ named }) => named);
  };
  // Before the first installation there is no root, and the list is empty.
  const folders = await readdir(root).catch(() => []);

  return (await Promise.all(folders.map(findFirst))).flat();
});

/**
 * Takes all versions of the package at once. The name is checked on the way, as it is for a single
 * version.
 */
export const removePackageImplementation = implement(removePackageInjectable, (di) =>
  orReason(async (name) =>
    remove(join(await di.inject(rootOfVersionsInjectable), toFolderName(name))),
  ),
);

export const removeAllVersionsButImplementation = implement(
  removeAllVersionsButInjectable,
  (di) => async (versions) => {
    const root = await di.inject(rootOfVersionsInjectable);
    const reserved = di.inject(reservedExtensionsInjectable);
    // By the names of folders, as those are what `readdir` gives below.
    const kept = new Map(versions.map(({ name, version }) => [toFolderName(name), version]));

    for (const folder of await readdir(root).catch(() => [])) {
      // Asked anew for each folder, because a window may reserve an extension while others are
      // being removed. What is reserved is left alone entirely, listed or not.
      const isBusy = [...reserved.keys()].some((name) => toFolderName(name) === folder);

      if (!isBusy) {
        // A listed package keeps its one version and loses the rest. A package that isn't listed
        // goes as a whole, so an empty list clears all that isn't reserved.
        await (kept.has(folder)
          ? removeBeside(join(root, folder), kept.get(folder))
          : remove(join(root, folder)));
      }
    }
  },
);
