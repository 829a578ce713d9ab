/*
 * Installs an extension in this window and has the other windows do the same. The installation is
 * sent to all windows over one channel, and then done here. Elsewhere a listener hands the message
 * to the same local installer, which first removes what is to be replaced. The caller gets the
 * result of this window alone.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import {
  allWindows,
  getWindowMessageListenerInjectableBunch,
  isSameWindow,
  sendMessageToWindowInjectionToken,
  thisWindowIdInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import {
  type ExtensionInstallation,
  installExtensionDirectlyInjectionToken,
  installExtensionEverywhereInjectionToken,
  installExtensionHereInjectionToken,
  registerExtensionFeaturesInjectionToken,
  uninstallExtensionOnCommandInjectionToken,
} from "../contracts.ts";

const installChannel = getMessageChannel<ExtensionInstallation>("install-extension");

export const installExtensionHereInjectable = provide(
  installExtensionHereInjectionToken,
  (di) =>
    async ({ packageJsonPath, replaces }) => {
      // The removal is awaited, so the replaced extension is uninstalled before the new one starts
      // to load. Without `replaces` nothing is removed.
      if (replaces !== undefined) {
        await di.inject(uninstallExtensionOnCommandInjectionToken)({ packageJsonPath: replaces });
      }

      return di.inject(installExtensionDirectlyInjectionToken)(
        packageJsonPath,
        di.inject(registerExtensionFeaturesInjectionToken),
      );
    },
);

export const installExtensionListenerBunch = getWindowMessageListenerInjectableBunch({
  id: "install-extension",
  channel: installChannel,
  handler: {
    consumptions: [
      installExtensionHereInjectionToken,
      thisWindowIdInjectionToken,
      withOrphanPromiseForInjectionToken,
    ],
    instantiate: (di) => () => {
      const thisWindow = di.inject(thisWindowIdInjectionToken)();
      const install = di.inject(withOrphanPromiseForInjectionToken)()("install-extension")(
        di.inject(installExtensionHereInjectionToken)(),
      );

      return (installation, from) => {
        // The sender installs by itself after sending. Without this check, a message that comes
        // back to it would install the extension a second time.
        if (!isSameWindow(from, thisWindow)) {
          install(installation);
        }
      };
    },
  },
});

export const installExtensionEverywhereInjectable = provide(
  installExtensionEverywhereInjectionToken,
  (di) => {
    const install = di.inject(installExtensionHereInjectionToken);
    const sendMessage = di.inject(sendMessageToWindowInjectionToken);

    return async ({ packageJsonPath, replaces }) => {
      const installation = { packageJsonPath, replaces };
      // If sending fails, the error goes to the caller and nothing is installed here either.
      await sendMessage(allWindows, installChannel, installation);

      return install(installation);
    };
  },
);
