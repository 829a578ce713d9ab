import { computed, observable, runInAction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import {
  getDirnameOfPathInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  extensionHeldBackAsMisbehavingId,
  extensionInstallationIsBlockedInjectionToken,
  installExtensionHereInjectionToken,
  installedExtensionsAreLoadedInjectionToken,
  showErrorOfExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { isSameWindow, thisWindowIdInjectionToken } from "#shell/window-messaging/contracts.ts";
import { installedExtensionsInjectionToken } from "../contracts.ts";
import { mayLoad } from "./store.ts";

export const localExtensionsAreLoadedInjectable = make("local-extensions-are-loaded", () =>
  observable.box(false),
);

export const localExtensionsAreLoadedFlagInjectable = getInjectable({
  id: "local-extensions-are-loaded-flag",
  injectionToken: installedExtensionsAreLoadedInjectionToken,
  instantiate: (di) => {
    const areLoaded = di.inject(localExtensionsAreLoadedInjectable);

    return computed(() => areLoaded.get());
  },
});

/** Installs, one after the other, what was installed when the window was last there. */
export const loadLocalExtensionsInjectable = make("load-local-extensions", (di) => {
  const persisted = di.inject(installedExtensionsInjectionToken);
  const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
  const isApplicationWindow = isSameWindow(
    "application-window",
    di.inject(thisWindowIdInjectionToken),
  );

  return async (): Promise<void> => {
    const extensions = await persisted.promise();

    for (const packageJsonPath of isBlocked ? [] : [...extensions.keys()]) {
      // Much may have changed since the one before was begun.
      if (!mayLoad(extensions.get(packageJsonPath))) {
        continue;
      }

      const installed = await di.inject(installExtensionHereInjectionToken)({
        packageJsonPath,
      });

      if (
        !installed.isOk &&
        isApplicationWindow &&
        installed.error.id !== extensionHeldBackAsMisbehavingId
      ) {
        const folder = di.inject(getDirnameOfPathInjectionToken)(packageJsonPath);

        di.inject(showErrorOfExtensionInjectionToken)(
          packageJsonPath,
          `The extension in ${folder} does not run: ${installed.error.message}`,
          { id: `local-extension-load-failed:${packageJsonPath}` },
        );
      }
    }

    runInAction(() => di.inject(localExtensionsAreLoadedInjectable).set(true));
  };
});

export const loadLocalExtensionsAtStartInjectable = getInjectable({
  id: "load-local-extensions-at-start",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      di.inject(withOrphanPromiseForInjectionToken)("load-local-extensions")(
        di.inject(loadLocalExtensionsInjectable),
      )();
    },
  }),
});
