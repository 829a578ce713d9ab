/*
 * Uninstalls a public extension in a fixed order: stop it, forget its record, drop what is known
 * of its updates, tell the user and telemetry, and remove its directory last. All of it runs under
 * a reservation of the name, which waits for other work on the same extension to end.
 */
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import {
  extensionInstallationIsBlockedInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { removePackageInjectable } from "../versions-on-disk.ts";
import {
  forgetInstalledPublicExtensionInjectable,
  installedPublicExtensionsStateInjectable,
} from "./installed-state.ts";
import { withReservationInjectable } from "./reserving.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { isPushedInjectable, publicExtensionUpdatesInjectable } from "./updates.ts";

type UninstallOptions = {
  readonly uiOrigin: string;
  /**
   * Leaves out the notification and makes telemetry count the removal as not done by the user.
   */
  readonly silent?: boolean;
  /**
   * Skips the check that keeps users from removing what the organization installs.
   */
  readonly byOrganization?: boolean;
};

/** Takes an extension out of every window and off the disk, after whatever is being done to it. */
export const uninstallPublicExtensionInjectable = make("uninstall-public-extension", (di) => {
  const uninstall = async (
    name: string,
    { uiOrigin, silent = false, byOrganization = false }: UninstallOptions,
  ): Promise<void> => {
    // Read only after the reservation is held, since the work waited for may have changed or
    // removed the record.
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);
    const extension = extensions.get(name);
    // What the organization pushes stays, unless the organization itself removes it or the
    // installation of extensions is blocked.
    const isOrganizations =
      !byOrganization &&
      !di.inject(extensionInstallationIsBlockedInjectionToken) &&
      di.inject(isPushedInjectable)(name);

    if (!extension || isOrganizations) {
      return;
    }

    // Taken out first, because the record is forgotten before the version is reported.
    const { packageJsonPath, version } = extension;
    di.inject(uninstallExtensionInjectionToken)({ packageJsonPath }, name);
    await di.inject(forgetInstalledPublicExtensionInjectable)(name);
    // Relies on the record being gone from the map by now: the remaining names are the ones to
    // keep, so with "a" and "b" installed and "b" forgotten, only "a" keeps its check result.
    di.inject(publicExtensionUpdatesInjectable).forgetAllBut([...extensions.keys()]);

    for (const show of silent ? [] : di.injectMany(showSuccessNotificationInjectionToken)) {
      show(`${name} was uninstalled.`, { id: `public-extension-uninstalled:${name}` });
    }

    di.inject(tellOfMarketplaceInjectable)("uninstall", !silent, {
      extensionName: name,
      version,
      uiOrigin,
    });
    const removed = await di.inject(removePackageInjectable)(name);

    // By now the extension is stopped and forgotten, so a directory that stays behind is only
    // logged and doesn't fail the uninstallation.
    if (!removed.isOk) {
      di.inject(logWarningInjectionToken)(
        `[public-extensions] Could not remove the directory of ${name}: ${removed.error}`,
      );
    }
  };

  return (name: string, options: UninstallOptions): Promise<void> =>
    di.inject(withReservationInjectable)(name, { waits: true }, () => uninstall(name, options));
});
