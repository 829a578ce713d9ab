/*
 * Turns a downloaded extension into an installed one: the record is stored first, then the start
 * in every window is asked for, and its result goes back to the caller. A start that fails
 * therefore still leaves the extension installed, and the message to the user says so.
 */
import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  type ExtensionInstallation,
  installExtensionEverywhereInjectionToken,
  showErrorOfExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import {
  installationFailuresInjectable,
  persistInstalledPublicExtensionInjectable,
  setInstallationPhaseInjectable,
} from "./installed-state.ts";

/**
 * Keeps an extension as installed and starts it in every window. Ends once it runs in this one, or can't. `silent` is
 * for those who tell the user themselves.
 */
export const broadcastPublicExtensionInstallationInjectable = make(
  "broadcast-public-extension-installation",
  (di) =>
    async ({
      silent = false,
      replaces,
      ...extension
    }: InstalledPublicExtension &
      Pick<ExtensionInstallation, "replaces"> & { readonly silent?: boolean }) => {
      // `silent` and `replaces` were taken out above, so neither ends up in the stored record.
      const { name, packageJsonPath } = extension;
      await di.inject(persistInstalledPublicExtensionInjectable)(extension);

      try {
        const installed = await di.inject(installExtensionEverywhereInjectionToken)({
          packageJsonPath,
          replaces,
        });
        runInAction(() => di.inject(installationFailuresInjectable).delete(name));

        if (!silent) {
          const id = `public-extension-installed:${name}`;

          if (installed.isOk) {
            // With no notification registered, the list is empty and this does nothing.
            di.injectMany(showSuccessNotificationInjectionToken)[0]?.(
              `${name} is installed and running.`,
              { id },
            );
          } else {
            di.inject(showErrorOfExtensionInjectionToken)(
              name,
              `${name} is installed, but does not run: ${installed.error.message}`,
              { id },
            );
          }
        }

        return installed;
      } finally {
        // Without a phase, the entry of this name is deleted. Being in `finally`, that also
        // happens when the start throws, so no finished work stays marked as under way.
        di.inject(setInstallationPhaseInjectable)(name);
      }
    },
);
