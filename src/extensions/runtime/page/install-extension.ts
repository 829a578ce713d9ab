/*
 * Takes an extension from the path of its package.json to registered features, and tells status,
 * log and telemetry how that went. A request first passes the safe mode check and the guard, then
 * queues behind earlier jobs for the same path, and after that the manifest is read and the
 * features are installed. Sub-windows take a shorter way: they ask the application window about
 * the internal tier and skip the telemetry sent here. The expected failures travel as Result
 * values, so callers look at isOk instead of catching.
 */
import { make, provide } from "#core/container/injectable.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import {
  getDeclaredRanges,
  importableDependencyInjectionToken,
  internalImportableDependencyInjectionToken,
} from "#extensions/kit/contracts.ts";
import { isSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import {
  type Extension,
  extensionInstallationIsBlockedInjectionToken,
  type InstallationError,
  installExtensionDirectlyInjectionToken,
  type RegisterFeatures,
  watchExtensionInjectionToken,
} from "../contracts.ts";
import { startWatchingExtensionInjectable } from "../watching.ts";
import { hideErrorsOfExtensionInjectable } from "./error-notices.ts";
import { misbehavingExtensionGuardInjectable } from "./guard.ts";
import { installExtensionAsFeatureInjectable } from "./install-as-feature.ts";
import { installationErrors } from "./installation-errors.ts";
import { findExtensionStoreInjectable, oneInstallationAtATimeInjectable } from "./installations.ts";
import {
  extensionsWithInternalTierInjectable,
  internalTierDecisionsInjectable,
} from "./internal-tier.ts";
import { logExtensionInstallationInjectable } from "./log-installation.ts";
import { extensionInjectable } from "./manifest.ts";
import { statusWriterInjectable } from "./status.ts";

/**
 * A single true among the registered answers makes this a sub-window.
 */
export const isSubWindowForDynamicFeaturesInjectable = make(
  "is-sub-window-for-dynamic-features",
  (di) => di.injectMany(isSubWindowInjectionToken).includes(true),
);

export const extensionInstallationIsBlockedInjectable = provide(
  extensionInstallationIsBlockedInjectionToken,
  (di) => di.inject(isSafeModeInjectionToken),
);

export const reportExtensionRegistrationInjectable = make(
  "report-extension-registration",
  (di) =>
    ({ packageJson }: Extension, installedAs: string | undefined) =>
      di.inject(tellTelemetryInjectionToken)({
        name: "extension",
        action: "register",
        userInteraction: false,
        params: { name: packageJson.name, version: packageJson.version, installedAs },
      }),
);

/**
 * Sends one event per declared dependency, so three declared ranges yield three events with the
 * same extensionId.
 */
export const reportExtensionDependenciesInjectable = make(
  "report-extension-dependencies",
  (di) =>
    ({ id: extensionId, packageJson }: Extension, installedAs: string | undefined) => {
      // The public registration is looked for first, so a package registered under both tokens
      // counts as public. The tier tells what is registered, not whether this extension was
      // granted the internal tier.
      const getTier = (dependency: string) => {
        if (di.hasRegistrations(importableDependencyInjectionToken.for(dependency))) {
          return "public";
        }

        return di.hasRegistrations(internalImportableDependencyInjectionToken.for(dependency))
          ? "internal"
          : "unavailable";
      };

      // A name with a range under peerDependencies is reported as "peer", wherever else it is
      // listed.
      for (const [dependency, declaredVersion] of Object.entries(getDeclaredRanges(packageJson))) {
        di.inject(tellTelemetryInjectionToken)({
          name: "extension-dependency",
          action: "import",
          userInteraction: false,
          params: {
            extensionId,
            installedAs,
            dependency,
            kind: packageJson.peerDependencies?.[dependency] ? "peer" : "dependency",
            declaredVersion,
            tier: getTier(dependency),
          },
        });
      }
    },
);

/**
 * Needs the manifest for name and version, so a failure to read that manifest is not reported
 * here. The error goes out as its id, without the message, which may contain paths.
 */
export const reportInstallationFailureInjectable = make(
  "report-extension-installation-failure",
  (di) =>
    ({ packageJson }: Extension, error: InstallationError, installedAs: string | undefined) =>
      di.inject(tellTelemetryInjectionToken)({
        name: "extension",
        action: "register-error",
        userInteraction: false,
        params: {
          name: packageJson.name,
          version: packageJson.version,
          installedAs,
          errorId: error.id,
        },
      }),
);

export const watchExtensionInjectable = provide(
  watchExtensionInjectionToken,
  (di) => async (packageJsonPath, since) => {
    if (di.inject(isSubWindowForDynamicFeaturesInjectable)) {
      return;
    }

    const store = await di.inject(findExtensionStoreInjectable)(packageJsonPath);

    // Without a store, isWatched is undefined and the extension is watched. Only a store that says
    // false keeps it unwatched.
    if (store?.isWatched !== false) {
      await di.inject(startWatchingExtensionInjectable)(packageJsonPath, since);
    }
  },
);

/** Installs an extension into this window that may be installed now. */
export const installExtensionNowInjectable = make("install-extension-now", (di) => {
  const isSubWindow = di.inject(isSubWindowForDynamicFeaturesInjectable);
  const installAsFeature = di.inject(installExtensionAsFeatureInjectable);
  const status = di.inject(statusWriterInjectable);
  const log = di.inject(logExtensionInstallationInjectable);

  const install = async (extension: Extension, registerFeatures: RegisterFeatures) => {
    const { packageJsonPath } = extension;

    if (isSubWindow) {
      // The internal tier grant later answers from a stored list without waiting, so that list has
      // to be fetched before the features are installed.
      await di.inject(extensionsWithInternalTierInjectable).known(packageJsonPath);

      return installAsFeature(extension, registerFeatures);
    }

    // Looked up before installing, so that success and failure can both be reported with
    // installedAs. That is undefined for an extension which no store has.
    const store = await di.inject(findExtensionStoreInjectable)(packageJsonPath);
    const installed = await installAsFeature(extension, registerFeatures);

    if (installed.isOk) {
      di.inject(reportExtensionRegistrationInjectable)(extension, store?.installedAs);
      di.inject(reportExtensionDependenciesInjectable)(extension, store?.installedAs);
    } else {
      di.inject(reportInstallationFailureInjectable)(
        extension,
        installed.error,
        store?.installedAs,
      );
    }

    return installed;
  };

  return async (
    packageJsonPath: string,
    registerFeatures: RegisterFeatures,
  ): Promise<Result<Extension, InstallationError>> => {
    // Not awaited, so the installation doesn't wait for the watcher. It starts before the manifest
    // is read, so an extension with a broken manifest can be watched too.
    void di.inject(watchExtensionInjectionToken)(packageJsonPath);
    const extension = await di.inject(extensionInjectable, packageJsonPath);
    // A manifest error skips install and becomes the result itself. It still reaches the status
    // and the log below, but not the telemetry that install sends.
    const installed = extension.isOk ? await install(extension.value, registerFeatures) : extension;

    if (installed.isOk) {
      status.success(packageJsonPath);
      di.inject(hideErrorsOfExtensionInjectable)(installed.value);
      log.success(`Installed extension "${packageJsonPath}".`);
    } else {
      const { error } = installed;
      status.failure(packageJsonPath, error);
      log.failure(`Tried to install extension "${packageJsonPath}", but: ${error.message}`);
    }

    return installed;
  };
});

export const installExtensionFromPackageJsonPathInjectable = make(
  "install-extension-from-package-json-path",
  (di) => {
    // Read once, when this function is made, and not again for each installation.
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const oneAtATime = di.inject(oneInstallationAtATimeInjectable);

    const installExtensionFromPackageJsonPath = async (
      packageJsonPath: string,
      registerFeatures: RegisterFeatures,
    ): Promise<Result<Extension, InstallationError>> => {
      if (isBlocked) {
        return installationErrors.preventedBySafeMode(packageJsonPath);
      }

      const { holdsBack } = di.inject(misbehavingExtensionGuardInjectable);
      // Starts over with the same arguments, so a retry goes through the guard and the queue
      // again.
      const retry = () => installExtensionFromPackageJsonPath(packageJsonPath, registerFeatures);
      const isHeldBack = await holdsBack(packageJsonPath, retry);

      try {
        // The await inside the return matters: without it, finally would run while the
        // installation is still going, and could record a refusal before the real decision. The
        // queue works by path, so two calls for one path run in turn, while calls for different
        // paths run side by side.
        return isHeldBack
          ? installationErrors.heldBack(packageJsonPath)
          : await oneAtATime(packageJsonPath, () =>
              di.inject(installExtensionNowInjectable)(packageJsonPath, registerFeatures),
            );
      } finally {
        // Other windows may be waiting for the decision on this path. If the extension was held
        // back, or failed before its tier was settled, false is recorded here and they get their
        // answer; a decision already made stays as it is.
        di.inject(internalTierDecisionsInjectable).decideIfOpen(packageJsonPath);
      }
    };

    return installExtensionFromPackageJsonPath;
  },
);

export const installExtensionDirectlyInjectable = provide(
  installExtensionDirectlyInjectionToken,
  (di) => di.inject(installExtensionFromPackageJsonPathInjectable),
);
