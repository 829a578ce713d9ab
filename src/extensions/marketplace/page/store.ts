/*
 * Changes the stored records of installed public extensions and keeps what runs in step with them.
 * Each change goes through one function that compares whether the extension may run before and
 * after it, and then installs, uninstalls or just writes the record. The store below offers this
 * to the extension runtime, which knows extensions by the path of their package.json, so it first
 * translates the path to a name.
 */
import { runInAction } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  extensionStoreInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { mayRun } from "#extensions/runtime/stored-extensions/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";
import { broadcastPublicExtensionInstallationInjectable } from "./installing-everywhere.ts";

/** Changes the record of an extension, if there is one, and lets it run or not in every window accordingly. */
export const changePublicExtensionInjectable = make(
  "change-public-extension",
  (di) =>
    async (
      name: string,
      change: (extension: InstalledPublicExtension) => InstalledPublicExtension,
    ): Promise<void> => {
      const extensions = await di.inject(installedPublicExtensionsStateInjectable);
      const before = extensions.get(name);

      if (!before) {
        return;
      }

      // Has to return a new record and leave the given one as it is, because both are compared
      // below.
      const after = change(before);

      // An extension that comes to life is handed to the broadcast with its changed record, and
      // the record isn't written here. The other cases write it themselves.
      if (!mayRun(before) && mayRun(after)) {
        await di.inject(broadcastPublicExtensionInstallationInjectable)({ ...after, silent: true });

        return;
      }

      // Written before the extension is stopped, so whatever reacts to the stopping finds the new
      // record. If it may run both before and after, this is all that happens.
      runInAction(() => extensions.set(name, after));

      if (mayRun(before) && !mayRun(after)) {
        di.inject(uninstallExtensionInjectionToken)(before, name);
      }
    },
);

export const publicExtensionStoreInjectable = getInjectable({
  id: "public-extension-store",
  injectionToken: extensionStoreInjectionToken,
  instantiate: (di) => {
    const find = async (packageJsonPath: string) => {
      const extensions = await di.inject(installedPublicExtensionsStateInjectable);

      return extensions.values().find((extension) => extension.packageJsonPath === packageJsonPath);
    };

    // Does nothing for an unknown path. The changes are laid over the record as it is when the
    // change is made, not over the one found here.
    const change = async (
      packageJsonPath: string,
      changes: Partial<InstalledPublicExtension>,
    ): Promise<void> => {
      const extension = await find(packageJsonPath);

      if (extension) {
        await di.inject(changePublicExtensionInjectable)(extension.name, (before) => ({
          ...before,
          ...changes,
        }));
      }
    };

    return {
      installedAs: "public",
      isWatched: false,
      has: async (packageJsonPath) => (await find(packageJsonPath)) !== undefined,
      disable: (packageJsonPath) => change(packageJsonPath, { disabled: true }),
      turnOff: (packageJsonPath, turnedOffBecause) => change(packageJsonPath, { turnedOffBecause }),
      // The explicit undefined matters: spread over the record, it overwrites the stored reason,
      // whereas leaving the key out would keep it. A user's own "disabled" stays untouched.
      tryAgain: (packageJsonPath) => change(packageJsonPath, { turnedOffBecause: undefined }),
    };
  },
});
