import { runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import {
  type Extension,
  type InstallationError,
  installExtensionDirectlyInjectionToken,
  registerExtensionFeaturesInjectionToken,
  showErrorOfExtensionInjectionToken,
  uninstallExtensionOnCommandInjectionToken,
} from "#extensions/runtime/contracts.ts";
import {
  allWindows,
  getWindowMessageListenerInjectableBunch,
  isSameWindow,
  sendMessageToWindowInjectionToken,
  thisWindowIdInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import {
  installationFailuresInjectable,
  persistInstalledPublicExtensionInjectable,
  setInstallationPhaseInjectable,
} from "./installed-state.ts";

type Installation = {
  readonly packageJsonPath: string;
  /** The version that leaves first. Both may bring things of the same ids. */
  readonly replaces?: string | undefined;
};

const channel = getMessageChannel<Installation>("install-public-extension");

export const installPublicExtensionHereInjectable = make(
  "install-public-extension-here",
  (di) =>
    async ({
      packageJsonPath,
      replaces,
    }: Installation): Promise<Result<Extension, InstallationError>> => {
      if (replaces !== undefined) {
        await di.inject(uninstallExtensionOnCommandInjectionToken)({ packageJsonPath: replaces });
      }

      return di.inject(installExtensionDirectlyInjectionToken)(
        packageJsonPath,
        di.inject(registerExtensionFeaturesInjectionToken),
      );
    },
);

export const installPublicExtensionListenerBunch = getWindowMessageListenerInjectableBunch({
  id: "install-public-extension",
  channel,
  handler: {
    consumptions: [thisWindowIdInjectionToken, withOrphanPromiseForInjectionToken],
    instantiate: (di) => {
      const getInstall = di.inject(installPublicExtensionHereInjectable);
      const getThisWindow = di.inject(thisWindowIdInjectionToken);
      const getWithOrphanPromise = di.inject(withOrphanPromiseForInjectionToken);

      return () => {
        const install = getWithOrphanPromise()("install-public-extension")(getInstall());

        return (installation, from) => {
          if (!isSameWindow(from, getThisWindow())) {
            install(installation);
          }
        };
      };
    },
  },
});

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
      Pick<Installation, "replaces"> & { readonly silent?: boolean }) => {
      const { name, packageJsonPath } = extension;
      await di.inject(persistInstalledPublicExtensionInjectable)(extension);
      const installation = { packageJsonPath, replaces };

      try {
        await di.inject(sendMessageToWindowInjectionToken)(allWindows, channel, installation);
        const installed = await di.inject(installPublicExtensionHereInjectable)(installation);
        runInAction(() => di.inject(installationFailuresInjectable).delete(name));

        if (!silent) {
          const id = `public-extension-installed:${name}`;

          if (installed.isOk) {
            for (const show of di.injectMany(showSuccessNotificationInjectionToken)) {
              show(`${name} is installed and running.`, { id });
            }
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
        di.inject(setInstallationPhaseInjectable)(name);
      }
    },
);
