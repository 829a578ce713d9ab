/*
 * Supplies the installed extensions that are to be loaded at the start. Before handing them over,
 * a window that is no sub-window brings the records in line with the manifests on the disk and
 * then removes the versions that no record names.
 */
import { isEqual } from "es-toolkit";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getLoadingAtStartBunch } from "#extensions/runtime/stored-extensions/contracts.ts";
import { isSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import {
  type InstalledPublicExtension,
  isUngovernedManifest,
  keywordsOfManifest,
} from "../installed-extension.ts";
import { removeAllVersionsButInjectable } from "../versions-on-disk.ts";
import {
  installedPublicExtensionsStateInjectable,
  persistInstalledPublicExtensionInjectable,
} from "./installed-state.ts";

/** Takes over what the manifest on the disk says. */
export const refreshRecordInjectable = make(
  "refresh-record-of-public-extension",
  (di) =>
    async (extension: InstalledPublicExtension): Promise<void> => {
      const read = await di.inject(readJsonFileInjectable)(extension.packageJsonPath);

      // A manifest that can't be read, or is no object, leaves the record as it was.
      if (!read.isOk || !isObject(read.value)) {
        return;
      }

      const manifest = read.value as Readonly<Record<string, unknown>>;
      const told = {
        description:
          typeof manifest.description === "string" ? manifest.description : extension.description,
        keywords: keywordsOfManifest(manifest),
        ungoverned: isUngovernedManifest(manifest),
      };
      // The record leaves `ungoverned` out instead of storing false. Without this default,
      // undefined would differ from the manifest's false, and the record would be written again at
      // every start.
      const { description, keywords, ungoverned = false } = extension;

      if (!isEqual(told, { description, keywords, ungoverned })) {
        await di.inject(persistInstalledPublicExtensionInjectable)({
          ...extension,
          ...told,
          ungoverned: told.ungoverned || undefined,
        });
      }
    },
);

export const loadInstalledPublicExtensions = getLoadingAtStartBunch({
  id: "public-extension-load",
  getExtensions: async (di) => {
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);

    // Sub-windows skip this, so they neither rewrite the shared records nor delete folders.
    // Disabled extensions are in the list of those to keep too, since it is made from all records.
    if (!di.injectMany(isSubWindowInjectionToken).includes(true)) {
      // Copied first, because refreshing writes to the same map.
      for (const extension of [...extensions.values()]) {
        await di.inject(refreshRecordInjectable)(extension);
      }

      await di.inject(removeAllVersionsButInjectable)(
        Array.from(extensions.values(), ({ name, version }) => ({ name, version })),
      );
    }

    return extensions;
  },
  describe: (_di, name) => `public extension ${name}`,
});
