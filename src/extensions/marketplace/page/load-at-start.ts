import { isEqual } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  extensionHeldBackAsMisbehavingId,
  extensionInstallationIsBlockedInjectionToken,
  installExtensionHereInjectionToken,
  installedExtensionsAreLoadedInjectionToken,
  showErrorOfExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { isSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import {
  type InstalledPublicExtension,
  isUngovernedManifest,
  keywordsOfManifest,
  mayRun,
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

export const publicExtensionsAreLoadingInjectable = make("public-extensions-are-loading", () =>
  observable.box(false),
);

export const haveBeenLoadedInjectable = make("public-extensions-have-been-loaded", () =>
  observable.box(false),
);

/** Installs into this window, one after the other, what was installed when it was last there. */
export const loadInstalledPublicExtensions = make("load-installed-public-extensions", (di) => {
  const isLoading = di.inject(publicExtensionsAreLoadingInjectable);
  const isSubWindow = di.injectMany(isSubWindowInjectionToken).includes(true);

  const tell = (name: string, message: string) => {
    if (!isSubWindow) {
      di.inject(showErrorOfExtensionInjectionToken)(name, `${name} does not run: ${message}`, {
        id: `public-extension-load-failed:${name}`,
      });
    }
  };

  const load = async () => {
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);

    if (!isSubWindow) {
      for (const extension of [...extensions.values()]) {
        await di.inject(refreshRecordInjectable)(extension);
      }

      await di.inject(removeAllVersionsButInjectable)(
        Array.from(extensions.values(), ({ name, version }) => ({ name, version })),
      );
    }

    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);

    for (const name of isBlocked ? [] : [...extensions.keys()]) {
      // Much may have changed since the one before was begun.
      const extension = extensions.get(name);

      if (!extension || !mayRun(extension)) {
        continue;
      }

      try {
        const installed = await di.inject(installExtensionHereInjectionToken)(extension);

        if (!installed.isOk && installed.error.id !== extensionHeldBackAsMisbehavingId) {
          tell(name, installed.error.message);
        }
      } catch (error) {
        tell(name, isErrorObject(error) ? error.message : String(error));
      }
    }
  };

  return async (): Promise<void> => {
    runInAction(() => isLoading.set(true));

    try {
      await load();
    } finally {
      runInAction(() => {
        isLoading.set(false);
        di.inject(haveBeenLoadedInjectable).set(true);
      });
    }
  };
});

export const loadInstalledPublicExtensionsAtStartInjectable = getInjectable({
  id: "load-installed-public-extensions-at-start",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      di.inject(withOrphanPromiseForInjectionToken)("load-installed-public-extensions")(
        di.inject(loadInstalledPublicExtensions),
      )();
    },
  }),
});

export const publicExtensionsAreLoadedFlagInjectable = getInjectable({
  id: "public-extensions-are-loaded-flag",
  injectionToken: installedExtensionsAreLoadedInjectionToken,
  instantiate: (di) => {
    const haveBeenLoaded = di.inject(haveBeenLoadedInjectable);

    return computed(() => haveBeenLoaded.get());
  },
});
