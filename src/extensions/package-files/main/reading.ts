import { dirname } from "node:path";
import { limitAsync } from "es-toolkit";
import { LRUCache } from "lru-cache";
import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { fetchArchiveInjectionToken } from "#extensions/registry/main/contracts.ts";
import {
  readExtensionFilesInjectable,
  readExtensionImageInjectable,
  readPublishedExtensionFilesInjectable,
} from "../contracts.ts";
import { type PackageSource, readImage, readManifest, readPackage } from "./read-package.ts";
import { createArchiveSource, createFolderSource } from "./sources.ts";

/** In bytes, of all packages that somebody looks at. */
const mostKept = 50_000_000;

/** Gives what never changes again, and keeps it as long as there is room. */
export const readArchiveInjectable = make("read-archive-of-extension", (di) => {
  const fetchArchive = di.inject(fetchArchiveInjectionToken);
  // Whoever is listed in the marketplace is read without a click: no matter how many, they come few at a time.
  const read = limitAsync(
    async (name: string, version: string) =>
      createArchiveSource(await fetchArchive(name, version), mostKept),
    2,
  );
  const sources = new LRUCache<string, Awaited<ReturnType<typeof read>>, [string, string]>({
    maxSize: mostKept,
    sizeCalculation: ({ size }) => Math.max(size, 1),
    fetchMethod: (_id, _stale, { context }) => read(...context),
  });

  return async (name: string, version: string): Promise<PackageSource> =>
    (await sources.forceFetch(`${name}@${version}`, { context: [name, version] })).source;
});

export const readExtensionFilesImplementation = implement(
  readExtensionFilesInjectable,
  () => (packageJsonPath) => readPackage(createFolderSource(dirname(packageJsonPath))),
);

export const readPublishedExtensionFilesImplementation = implement(
  readPublishedExtensionFilesInjectable,
  (di) => async (name, version) => {
    try {
      return result.ok(await readPackage(await di.inject(readArchiveInjectable)(name, version)));
    } catch (error) {
      return result.error(formatUnknownError(error));
    }
  },
);

/** In characters. A marketplace shows many at once. */
const largestImage = 3_000_000;

export const readExtensionImageImplementation = implement(
  readExtensionImageInjectable,
  (di) => async (from, kind) => {
    try {
      const source =
        "directoryPath" in from
          ? createFolderSource(from.directoryPath)
          : await di.inject(readArchiveInjectable)(from.name, from.version);
      const manifest = await readManifest(source);
      const path = manifest.isOk ? manifest.value.images[kind] : undefined;

      const image = path && (await readImage(source, path));

      return image && image.length <= largestImage ? image : undefined;
    } catch {
      // There is nothing to look at then, which views show as they do for a package without pictures.
      return undefined;
    }
  },
);
