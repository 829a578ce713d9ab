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
} from "../contracts.ts";
import { startWatchingExtensionInjectable } from "../watching.ts";
import { misbehavingExtensionGuardInjectable } from "./guard.ts";
import { installExtensionAsFeatureInjectable } from "./install-as-feature.ts";
import { installationErrors } from "./installation-errors.ts";
import { findExtensionStoreInjectable, oneInstallationAtATimeInjectable } from "./installations.ts";
import {
  extensionsWithInternalTierInjectable,
  internalTierDecisionsInjectable,
} from "./internal-tier.ts";
import { extensionInjectable, validatePackageJsonPathInjectable } from "./manifest.ts";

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

export const reportExtensionDependenciesInjectable = make(
  "report-extension-dependencies",
  (di) =>
    ({ id: extensionId, packageJson }: Extension, installedAs: string | undefined) => {
      const getTier = (dependency: string) => {
        if (di.hasRegistrations(importableDependencyInjectionToken.for(dependency))) {
          return "public";
        }

        return di.hasRegistrations(internalImportableDependencyInjectionToken.for(dependency))
          ? "internal"
          : "unavailable";
      };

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

export const installExtensionFromPackageJsonPathInjectable = make(
  "install-extension-from-package-json-path",
  (di) => {
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const isSubWindow = di.inject(isSubWindowForDynamicFeaturesInjectable);
    const oneAtATime = di.inject(oneInstallationAtATimeInjectable);
    const findStore = di.inject(findExtensionStoreInjectable);

    const installNow = async (
      packageJsonPath: string,
      registerFeatures: RegisterFeatures,
    ): Promise<Result<Extension, InstallationError>> => {
      const installAsFeature = di.inject(installExtensionAsFeatureInjectable);
      const valid = di.inject(validatePackageJsonPathInjectable)(packageJsonPath);

      if (!valid.isOk) {
        return valid;
      }

      const extension = await di.inject(extensionInjectable, packageJsonPath);

      if (!extension.isOk) {
        return extension;
      }

      if (isSubWindow) {
        await di.inject(extensionsWithInternalTierInjectable).known(packageJsonPath);

        return installAsFeature(extension.value, registerFeatures);
      }

      void di.inject(startWatchingExtensionInjectable)(
        packageJsonPath,
        extension.value.packageJson.main,
      );
      const installed = await installAsFeature(extension.value, registerFeatures);
      const installedAs = (await findStore(packageJsonPath))?.installedAs;

      if (installed.isOk) {
        di.inject(reportExtensionRegistrationInjectable)(extension.value, installedAs);
        di.inject(reportExtensionDependenciesInjectable)(extension.value, installedAs);
      } else {
        di.inject(reportInstallationFailureInjectable)(
          extension.value,
          installed.error,
          installedAs,
        );
      }

      return installed;
    };

    const install = async (
      packageJsonPath: string,
      registerFeatures: RegisterFeatures,
    ): Promise<Result<Extension, InstallationError>> => {
      if (isBlocked) {
        return installationErrors.preventedBySafeMode(packageJsonPath);
      }

      const { holdsBack } = di.inject(misbehavingExtensionGuardInjectable);
      const retry = () => install(packageJsonPath, registerFeatures);
      const isHeldBack = await holdsBack(packageJsonPath, retry);

      try {
        return isHeldBack
          ? installationErrors.heldBack(packageJsonPath)
          : await oneAtATime(packageJsonPath, () => installNow(packageJsonPath, registerFeatures));
      } finally {
        di.inject(internalTierDecisionsInjectable).decideIfOpen(packageJsonPath);
      }
    };

    return install;
  },
);

export const installExtensionDirectlyInjectable = provide(
  installExtensionDirectlyInjectionToken,
  (di) => di.inject(installExtensionFromPackageJsonPathInjectable),
);
