/*
 * Splits the one updater object into small injectables, so that a consumer depends on a single
 * operation or a single piece of state. Methods are handed out as they are, which works because
 * they close over the updater's variables and don't use `this`. Setters turn their argument into a
 * partial change of the updater's settings, and the state is passed on as MobX values that stay
 * live.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import {
  checkForUpdatesInjectable,
  disableAutoDownloadingOfUpdatesInjectable,
  discoveredUpdateVersionInjectable,
  downloadUpdateInjectable,
  isAutoUpdatingInjectable,
  onceBeforeQuitForUpdateInjectable,
  onUpdateDownloadProgressInjectable,
  progressOfUpdateDownloadInjectable,
  quitAndInstallUpdateNowInjectable,
  setAllowingDowngradesInjectable,
  setUpdateChannelInjectable,
  setUpdateOnQuitInjectable,
  updateIsBeingDownloadedInjectable,
  updaterIsActiveInjectable,
  updatesAreBeingDiscoveredInjectable,
} from "./contracts.ts";
import { updaterInjectable } from "./updater.ts";

// The updater, operation by operation

export const updaterIsActive = provide(
  updaterIsActiveInjectable,
  (di) => di.inject(updaterInjectable).isActive,
);
export const checkForUpdates = provide(
  checkForUpdatesInjectable,
  (di) => di.inject(updaterInjectable).check,
);
export const downloadUpdate = provide(
  downloadUpdateInjectable,
  (di) => di.inject(updaterInjectable).download,
);
export const quitAndInstallUpdateNow = provide(
  quitAndInstallUpdateNowInjectable,
  (di) => di.inject(updaterInjectable).quitAndInstall,
);
export const disableAutoDownloadingOfUpdates = provide(
  disableAutoDownloadingOfUpdatesInjectable,
  (di) => () => di.inject(updaterInjectable).set({ downloadsByItself: false }),
);
/**
 * With this on, an older version than the running one can be found too, though the running version
 * itself still doesn't count as news.
 */
export const setAllowingDowngrades = provide(
  setAllowingDowngradesInjectable,
  (di) => (isAllowed) => di.inject(updaterInjectable).set({ downgradesAreAllowed: isAllowed }),
);
/**
 * It starts no look of its own: the next check puts the feed's name together from the channel set
 * by then.
 */
export const setUpdateChannel = provide(
  setUpdateChannelInjectable,
  (di) =>
    ({ id }) =>
      di.inject(updaterInjectable).set({ channel: id }),
);
/**
 * The updater reads this setting as the process exits, so a change made after the download still
 * counts.
 */
export const setUpdateOnQuit = provide(
  setUpdateOnQuitInjectable,
  (di) => (isInstalled) => di.inject(updaterInjectable).set({ isInstalledOnQuit: isInstalled }),
);
export const isAutoUpdating = provide(
  isAutoUpdatingInjectable,
  (di) => di.inject(updaterInjectable).isUpdating,
);
export const onUpdateDownloadProgress = provide(
  onUpdateDownloadProgressInjectable,
  (di) => (listener) => di.inject(updaterInjectable).events.on("progress", listener),
);
export const onceBeforeQuitForUpdate = provide(
  onceBeforeQuitForUpdateInjectable,
  (di) => (listener) => {
    // It unsubscribes before it calls the listener, so that a listener that throws, or that sets
    // off the event again, isn't called a second time.
    const stop = di.inject(updaterInjectable).events.on("beforeQuit", () => {
      stop();
      listener();
    });

    // The caller can also use it to give up waiting before the event has come.
    return stop;
  },
);

// Its state

export const updatesAreBeingDiscovered = provide(updatesAreBeingDiscoveredInjectable, (di) => {
  const { activity } = di.inject(updaterInjectable);

  return computed(() => activity.get() === "checking");
});
export const updateIsBeingDownloaded = provide(updateIsBeingDownloadedInjectable, (di) => {
  const { activity } = di.inject(updaterInjectable);

  return computed(() => activity.get() === "downloading");
});
export const discoveredUpdateVersion = provide(
  discoveredUpdateVersionInjectable,
  (di) => di.inject(updaterInjectable).found,
);
export const progressOfUpdateDownload = provide(
  progressOfUpdateDownloadInjectable,
  (di) => di.inject(updaterInjectable).progress,
);
