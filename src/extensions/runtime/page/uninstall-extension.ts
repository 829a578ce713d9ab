/*
 * Takes extensions out of the running page and reacts to new builds of them. An uninstallation
 * goes out over a channel; the listener hands it to the on-command function, which withdraws the
 * installation, settles the watching of its files and clears what is remembered of it. A changed
 * build raises the generation of the extension, and then either installs it again or has its store
 * let it try again.
 */
import { observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  generationOfExtensionInjectionToken,
  registerExtensionFeaturesInjectionToken,
  uninstallExtensionInjectionToken,
  uninstallExtensionOnCommandInjectionToken,
  watchExtensionInjectionToken,
} from "../contracts.ts";
import { extensionChangedChannel, stopWatchingExtensionInjectable } from "../watching.ts";
import {
  installExtensionFromPackageJsonPathInjectable,
  isSubWindowForDynamicFeaturesInjectable,
} from "./install-extension.ts";
import {
  findExtensionStoreInjectable,
  installationsByExtensionInjectable,
  oneInstallationAtATimeInjectable,
} from "./installations.ts";
import { extensionStatusMapInjectable, statusWriterInjectable } from "./status.ts";

const uninstallChannel = getMessageChannel<{
  readonly extension: { readonly packageJsonPath: string };
  readonly extensionName: string;
}>("uninstall-channel");

export const broadcastExtensionUninstallationInjectable = provide(
  uninstallExtensionInjectionToken,
  (di) => {
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);

    return ({ packageJsonPath }, extensionName) =>
      sendMessage(uninstallChannel, { extension: { packageJsonPath }, extensionName });
  },
);

export const uninstallExtensionOnCommandInjectable = provide(
  uninstallExtensionOnCommandInjectionToken,
  (di) => {
    const oneAtATime = di.inject(oneInstallationAtATimeInjectable);
    const installations = di.inject(installationsByExtensionInjectable);
    const status = di.inject(statusWriterInjectable);

    return ({ packageJsonPath }: { readonly packageJsonPath: string }): Promise<void> =>
      oneAtATime(packageJsonPath, async () => {
        try {
          // Where nothing is installed this does nothing, yet the steps below still run, so an
          // extension that failed before it had an installation gets its watching and status
          // settled as well.
          installations.get(packageJsonPath)?.withdraw();

          if (!di.inject(isSubWindowForDynamicFeaturesInjectable)) {
            // The store decides what becomes of the watching. Only one with `isWatched` set keeps
            // it going; where no store is found, the watching stops.
            const store = await di.inject(findExtensionStoreInjectable)(packageJsonPath);
            // A new build of one that was only turned off may be let try again.
            await di.inject(
              store?.isWatched ? watchExtensionInjectionToken : stopWatchingExtensionInjectable,
            )(packageJsonPath);
          }
        } finally {
          // In `finally`, so that a withdrawal or a watch call that throws leaves neither status
          // nor installation behind, while the error still reaches the caller. The listener for
          // changes below looks at both maps, and would install the extension again if either kept
          // its entry.
          status.forget(packageJsonPath);
          installations.delete(packageJsonPath);
        }
      });
  },
);

export const extensionUninstallationListenerInjectable = getMessageChannelListenerInjectable({
  id: "extension-uninstallation",
  channel: uninstallChannel,
  getHandler: (di) => {
    const uninstall = di.inject(withOrphanPromiseForInjectionToken)("extension-uninstallation")(
      di.inject(uninstallExtensionOnCommandInjectable),
    );

    return ({ extension }) => uninstall(extension);
  },
});

export const generationsOfExtensionsInjectable = make("generations-of-extensions", () =>
  observable.map<string, number>(),
);

export const generationOfExtensionInjectable = provide(
  generationOfExtensionInjectionToken,
  (di) => {
    const generations = di.inject(generationsOfExtensionsInjectable);

    // An extension that hasn't changed yet is at 0, and each change adds 1. The map is observable,
    // so a reaction that reads this runs again after a change.
    return (packageJsonPath) => generations.get(packageJsonPath) ?? 0;
  },
);

/** Puts what was built anew in the place of what runs, and lets it try again where the build before misbehaved. */
export const extensionChangedListenerInjectable = getMessageChannelListenerInjectable({
  id: "install-changed-extension",
  channel: extensionChangedChannel,
  getHandler: (di) => {
    const install = di.inject(withOrphanPromiseForInjectionToken)("install-changed-extension")(
      di.inject(installExtensionFromPackageJsonPathInjectable),
    );

    // The store is looked up anew for each change, and where there is none this does nothing.
    const tryAgain = di.inject(withOrphanPromiseForInjectionToken)("try-changed-extension-again")(
      async (packageJsonPath: string) =>
        (await di.inject(findExtensionStoreInjectable)(packageJsonPath))?.tryAgain(packageJsonPath),
    );
    const generations = di.inject(generationsOfExtensionsInjectable);

    return ({ packageJsonPath }) => {
      // Raised before the installation starts, so that whoever reads the generation during it gets
      // the new number: with no entry yet, 0 + 1 gives 1.
      runInAction(() =>
        generations.set(packageJsonPath, (generations.get(packageJsonPath) ?? 0) + 1),
      );
      const installation = di.inject(installationsByExtensionInjectable).get(packageJsonPath);

      // What has no manifest that can be read fails before there is an installation.
      if (installation || di.inject(extensionStatusMapInjectable).has(packageJsonPath)) {
        // A running installation passes its own way of registering features on to the next one.
        // Where only a status is left, as after a failure, the injected one takes its place.
        install(
          packageJsonPath,
          installation?.registerFeatures ?? di.inject(registerExtensionFeaturesInjectionToken),
        );
      } else if (!di.inject(isSubWindowForDynamicFeaturesInjectable)) {
        // Reached with neither installation nor status, for example after an uninstallation has
        // cleared both. A change then doesn't install anything by itself, and sub-windows leave
        // the matter alone.
        tryAgain(packageJsonPath);
      }
    };
  },
});
