/*
 * Shows the updater's state in the tray, as a menu item and as an icon. Both are computed from the
 * same observables, so they also follow looks that the timer began. A click runs the shared
 * check-and-download process and then either restarts into the new version or says that there is
 * none.
 */
import { computed } from "mobx";
import { applicationInformationToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showMessagePopupInjectable } from "#core/desktop-operations/main/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { trayImageInjectionToken, trayMenuItemInjectionToken } from "#shell/tray/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import {
  discoveredUpdateVersionInjectable,
  processCheckingForUpdatesInjectionToken,
  progressOfUpdateDownloadInjectable,
  quitAndInstallUpdateNowInjectable,
  updateIsBeingDownloadedInjectable,
  updaterIsActiveInjectable,
  updatesAreBeingDiscoveredInjectable,
} from "./contracts.ts";

export const checkForUpdatesTrayMenuItemInjectable = getInjectable({
  id: "check-for-updates-tray-menu-item",
  injectionToken: trayMenuItemInjectionToken,
  instantiate: (di) => {
    const isChecking = di.inject(updatesAreBeingDiscoveredInjectable);
    const isDownloading = di.inject(updateIsBeingDownloadedInjectable);
    const found = di.inject(discoveredUpdateVersionInjectable);
    const progress = di.inject(progressOfUpdateDownloadInjectable);

    // Waits for the download too, not just for the check. A look that is already under way is
    // joined, and a failure skips the popup and ends up in the handler of the click.
    const checkAndInstall = async () => {
      const { updateIsReadyToBeInstalled } = await di.inject(
        processCheckingForUpdatesInjectionToken,
      )("tray");

      if (updateIsReadyToBeInstalled) {
        await di.inject(quitAndInstallUpdateNowInjectable)();
      } else {
        await di.inject(showMessagePopupInjectable)({
          title: "No Updates Available",
          message: "You're all good",
          detail: "You've got the latest version of Ostrel,\nthanks for staying on the ball.",
        });
      }
    };

    // The label and the enabled state follow the observables, while visibility is worked out once,
    // when the item is made.
    return {
      id: "check-for-updates",
      orderNumber: 30,
      label: computed(() => {
        // The percentage is rounded for display: 41.6 for version 2.0.0 gives "Downloading update
        // 2.0.0 (42%)...".
        if (isDownloading.get()) {
          const percentage = Math.round(progress.get().percentage);

          return `Downloading update ${found.get()?.version} (${percentage}%)...`;
        }

        return isChecking.get() ? "Checking for Updates..." : "Check for Updates...";
      }),
      enabled: computed(() => !isChecking.get() && !isDownloading.get()),
      visible:
        di.inject(applicationInformationToken).updatingIsEnabled &&
        di.inject(updaterIsActiveInjectable)(),
      // A click can't await anything, so the rejection is caught here. The process has told the
      // failure as news by then, and opening the window brings it into view.
      click: () =>
        void checkAndInstall().catch((error: unknown) => {
          di.inject(logErrorInjectionToken)("[TRAY]: Checking for updates failed.", error);

          // It tells why.
          return di.inject(applicationWindowInjectionToken).start();
        }),
    };
  },
});

export const updatesTrayImageInjectable = getInjectable({
  id: "updates-tray-image",
  injectionToken: trayImageInjectionToken,
  instantiate: (di) => {
    const isChecking = di.inject(updatesAreBeingDiscoveredInjectable);
    const found = di.inject(discoveredUpdateVersionInjectable);

    // Checking goes first, because the version found earlier stays set during a new check. With
    // neither, the value is undefined and this injectable asks for no image.
    return computed(() => {
      if (isChecking.get()) {
        return "trayIconCheckingForUpdates";
      }

      return found.get() && "trayIconUpdateAvailable";
    });
  },
});
