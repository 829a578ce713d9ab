/*
 * Keeps the installed local extensions in a persisted map, keyed by the path of their
 * package.json, and has the runtime start or stop them as entries change. Toggling, withholding,
 * restoring, turning off and trying again share one change function, while installing and
 * uninstalling write the map themselves. Each waits for the stored map and writes to it before
 * asking the runtime for anything. The user's choice, the policy's reason and the reason for being
 * turned off are separate fields, so lifting one leaves the others in force.
 */
import { filterAsync } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  extensionStoreInjectionToken,
  installExtensionEverywhereInjectionToken,
  showErrorOfExtensionInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { mayRun, type StoredExtension } from "#extensions/runtime/stored-extensions/contracts.ts";
import {
  pathExistsInjectable,
  readDirectoryNamesInjectable,
} from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  installExtensionInjectionToken,
  installExtensionSilentlyInjectionToken,
  installedExtensionsInjectionToken,
  localExtensionsDirectoryInjectionToken,
  restoreInstalledExtensionInjectionToken,
  toggleInstalledExtensionDisabledInjectionToken,
  uninstallInstalledExtensionInjectionToken,
  withholdInstalledExtensionInjectionToken,
} from "../contracts.ts";
import { turnOffTwinsInjectable } from "./twins.ts";

/**
 * The map is shallow: it notices an entry being set or deleted but not a field changed within one.
 * Entries must therefore be replaced by new objects, as the functions below do.
 */
export const installedExtensionsInjectable = provide(installedExtensionsInjectionToken, (di) =>
  di.inject(getPersistedInjectionToken)(
    ["installed-extensions", "local"],
    observable.map<string, StoredExtension>([], { deep: false }),
    isObject,
    // Those that are made here can be found again. None runs that the user may have turned off.
    async (extensions) => {
      const joinPaths = di.inject(joinPathsInjectionToken);
      const folder = di.inject(localExtensionsDirectoryInjectionToken);
      const names = await di.inject(readDirectoryNamesInjectable)(folder);
      // A folder "notes" counts only if notes/package.json exists in it. If the directory can't be
      // listed, the result is an empty map and not an error.
      const paths = await filterAsync(
        (names.isOk ? names.value : []).map((name) => joinPaths(folder, name, "package.json")),
        di.inject(pathExistsInjectable),
      );
      // An action doesn't reach across an await, so the write gets its own. Replacing everything
      // in one action lets observers see the finished map only.
      runInAction(() =>
        extensions.replace(
          paths.map((packageJsonPath) => [packageJsonPath, { packageJsonPath, disabled: true }]),
        ),
      );
    },
  ),
);

/** Changes the entry of an extension, if there is one, and lets it run or not in every window accordingly. */
export const changeInjectable = make("change-installed-local-extension", (di) => {
  const persisted = di.inject(installedExtensionsInjectionToken);
  const uninstall = di.inject(uninstallExtensionInjectionToken);
  const install = di.inject(installExtensionEverywhereInjectionToken);

  return async (
    packageJsonPath: string,
    change: (extension: StoredExtension) => StoredExtension,
  ): Promise<void> => {
    const extensions = await persisted.promise();
    const before = extensions.get(packageJsonPath);

    // A change that arrives after the extension was uninstalled must not bring its entry back.
    if (!before) {
      return;
    }

    const after = change(before);
    // Stored before the runtime is asked, so the decision stands even if starting the extension
    // fails.
    runInAction(() => extensions.set(packageJsonPath, after));

    // Only crossing the line between may run and may not run reaches the runtime. If an extension
    // is turned off and withheld, lifting the withholding leaves it unable to run both before and
    // after, so neither branch is taken.
    if (mayRun(before) && !mayRun(after)) {
      uninstall({ packageJsonPath }, packageJsonPath);
    } else if (!mayRun(before) && mayRun(after)) {
      await install({ packageJsonPath });
    }
  };
});

export const toggleInstalledExtensionDisabledInjectable = provide(
  toggleInstalledExtensionDisabledInjectionToken,
  (di) => {
    const change = di.inject(changeInjectable);

    return async (packageJsonPath, disabled) => {
      // Namesakes have to be off before this one starts, since two of one name bring the same ids.
      if (!disabled) {
        await di.inject(turnOffTwinsInjectable)(packageJsonPath);
      }

      // The reason is taken out and put back only when disabling. One turned off for a crash keeps
      // that reason if the user disables it and loses it when they enable it. A policy's reason is
      // carried along either way, so enabling doesn't lift it.
      await change(packageJsonPath, ({ turnedOffBecause, ...extension }) => ({
        ...extension,
        disabled,
        // Who turns it on lets it try again.
        ...(disabled && turnedOffBecause && { turnedOffBecause }),
      }));
    };
  },
);

export const withholdInstalledExtensionInjectable = provide(
  withholdInstalledExtensionInjectionToken,
  (di) => {
    const change = di.inject(changeInjectable);

    // The disabled field stays untouched, so the user's own choice is there again once the policy
    // lets go.
    return (packageJsonPath, withheldBecause) =>
      change(packageJsonPath, (extension) => ({ ...extension, withheldBecause }));
  },
);

export const restoreInstalledExtensionInjectable = provide(
  restoreInstalledExtensionInjectionToken,
  (di) => {
    const change = di.inject(changeInjectable);

    return (packageJsonPath) =>
      change(packageJsonPath, ({ withheldBecause: _, ...extension }) => extension);
  },
);

export const uninstallInstalledExtensionInjectable = provide(
  uninstallInstalledExtensionInjectionToken,
  (di) => {
    const persisted = di.inject(installedExtensionsInjectionToken);
    const uninstall = di.inject(uninstallExtensionInjectionToken);

    return async (packageJsonPath, name) => {
      const extensions = await persisted.promise();
      // Only the entry goes, the files stay where they are. The runtime is then told without
      // checking whether the extension was allowed to run.
      runInAction(() => extensions.delete(packageJsonPath));
      uninstall({ packageJsonPath }, name);
    };
  },
);

export const installExtensionSilentlyInjectable = provide(
  installExtensionSilentlyInjectionToken,
  (di) => {
    const persisted = di.inject(installedExtensionsInjectionToken);
    const install = di.inject(installExtensionEverywhereInjectionToken);

    return async (packageJsonPath) => {
      const extensions = await persisted.promise();
      // Installing again must not get past a policy, so its reason is carried over from the old
      // entry. The new entry is otherwise written from scratch, which clears an earlier disabling
      // and an earlier reason for being turned off.
      const { withheldBecause } = extensions.get(packageJsonPath) ?? {};
      runInAction(() =>
        extensions.set(packageJsonPath, {
          packageJsonPath,
          disabled: false,
          ...(withheldBecause && { withheldBecause }),
        }),
      );

      // The entry is already stored as enabled at this point, so the extension can start later if
      // the policy is lifted, even though this installation is refused.
      if (withheldBecause) {
        return result.error({
          id: "extension-installation-prevented-by-policy",
          message: withheldBecause,
          payload: { causesCorruption: false },
        });
      }

      // Comes after the refusal above, so that an installation that won't happen doesn't turn off
      // a namesake that is running.
      await di.inject(turnOffTwinsInjectable)(packageJsonPath);

      return install({ packageJsonPath });
    };
  },
);

export const installExtensionInjectable = provide(installExtensionInjectionToken, (di) => {
  const install = di.inject(installExtensionSilentlyInjectionToken);

  return async (packageJsonPath) => {
    const installed = await install(packageJsonPath);

    // Just the first registered success notifier is used, and without one the success passes
    // silently. A refusal by policy takes the other branch, where the policy's own text is shown
    // as the error.
    if (installed.isOk) {
      di.injectMany(showSuccessNotificationInjectionToken)[0]?.(
        `The extension "${installed.value.id}" is installed and running.`,
      );
    } else {
      const { id, message } = installed.error;
      di.inject(showErrorOfExtensionInjectionToken)(packageJsonPath, message, { id });
    }

    return installed;
  };
});

export const localExtensionStoreInjectable = getInjectable({
  id: "local-extension-store",
  injectionToken: extensionStoreInjectionToken,
  instantiate: (di) => {
    const persisted = di.inject(installedExtensionsInjectionToken);
    const change = di.inject(changeInjectable);

    // Turning off and trying again leave the disabled field alone. An extension that the user
    // disabled therefore stays off when it is allowed to try again, unlike with the toggle, which
    // sets that field.
    return {
      installedAs: "local",
      isWatched: true,
      has: async (packageJsonPath) => (await persisted.promise()).has(packageJsonPath),
      disable: (packageJsonPath) =>
        di.inject(toggleInstalledExtensionDisabledInjectionToken)(packageJsonPath, true),
      turnOff: (packageJsonPath, turnedOffBecause) =>
        change(packageJsonPath, (extension) => ({
          ...extension,
          turnedOffBecause,
          turnedOffAt: Date.now(),
        })),
      tryAgain: (packageJsonPath) =>
        change(packageJsonPath, ({ turnedOffBecause: _, ...extension }) => extension),
    };
  },
});
