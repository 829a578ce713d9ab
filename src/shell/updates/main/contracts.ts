import type { IComputedValue } from "mobx";
import type { Runnable } from "#core/application/contracts.ts";
import { getInjectionToken, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

// What the updater does, one by one

/** Whether this build can put a newer version of itself in its place. */
export const updaterIsActiveInjectable =
  getServiceInjectionToken<() => boolean>("updater-is-active");

/** Answers the newer version of the chosen channel, if there is one. */
export const checkForUpdatesInjectable =
  getServiceInjectionToken<() => Promise<{ readonly version: string } | undefined>>(
    "check-for-updates",
  );

/** Fetches what the last check found, and has it ready to take this version's place. */
export const downloadUpdateInjectable =
  getServiceInjectionToken<() => Promise<void>>("download-update");
export const quitAndInstallUpdateNowInjectable = getServiceInjectionToken<() => Promise<void>>(
  "quit-and-install-update-now",
);

/** From then on a check only tells of a newer version. */
export const disableAutoDownloadingOfUpdatesInjectable = getServiceInjectionToken<() => void>(
  "disable-auto-downloading-of-updates",
);
export const setAllowingDowngradesInjectable =
  getServiceInjectionToken<(isAllowed: boolean) => void>("set-allowing-downgrades");
export const setUpdateChannelInjectable =
  getServiceInjectionToken<(channel: { readonly id: string }) => void>("set-update-channel");

/** Whether a downloaded version takes this one's place when the user quits. It does unless told. */
export const setUpdateOnQuitInjectable =
  getServiceInjectionToken<(isInstalled: boolean) => void>("set-update-on-quit");

/** Whether the application is quitting to be a newer version. */
export const isAutoUpdatingInjectable = getServiceInjectionToken<() => boolean>("is-auto-updating");
export const onUpdateDownloadProgressInjectable = getServiceInjectionToken<
  (listener: (progress: { readonly percentage: number }) => void) => Disposer
>("on-update-download-progress");
export const onceBeforeQuitForUpdateInjectable = getServiceInjectionToken<
  (listener: () => void) => Disposer
>("once-before-quit-for-update");

export const afterApplicationUpdateIsDownloadedInjectionToken = getInjectionToken<Runnable>({
  id: "after-application-update-is-downloaded",
});

// The state of it

export const updatesAreBeingDiscoveredInjectable = getServiceInjectionToken<
  IComputedValue<boolean>
>("updates-are-being-discovered");
export const updateIsBeingDownloadedInjectable = getServiceInjectionToken<IComputedValue<boolean>>(
  "update-is-being-downloaded",
);
export const discoveredUpdateVersionInjectable = getServiceInjectionToken<
  IComputedValue<{ readonly version: string } | undefined>
>("discovered-update-version");
export const progressOfUpdateDownloadInjectable = getServiceInjectionToken<
  IComputedValue<{ readonly percentage: number }>
>("progress-of-update-download");

/** Looks for a newer version and fetches it. `source` tells who wanted to know. */
export const processCheckingForUpdatesInjectionToken = getServiceInjectionToken<
  (source: string) => Promise<{ readonly updateIsReadyToBeInstalled: boolean }>
>("process-checking-for-updates");
