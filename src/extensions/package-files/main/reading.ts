import { dirname } from "node:path";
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

/** Gives what never changes again, and keeps it for as many versions as one looks at in a while. */
export const readArchiveInjectable = make("read-archive-of-extension", (di) => {
  const sources = new Map<string, Promise<PackageSource>>();

  return (name: string, version: string): Promise<PackageSource> => {
    const id = `${name}@${version}`;
    const known = sources.get(id);

    if (known) {
      return known;
    }

    const source = di.inject(fetchArchiveInjectionToken)(name, version).then(createArchiveSource);
    sources.set(id, source);
    source.catch(() => sources.delete(id));

    if (sources.size > 60) {
      sources.delete(sources.keys().next().value ?? "");
    }

    return source;
  };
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

      return path && (await readImage(source, path));
    } catch {
      // There is nothing to look at then, which views show as they do for a package without pictures.
      return undefined;
    }
  },
);
