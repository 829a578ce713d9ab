/*
 * Installs one extension: reads its code, runs it, finds the features that it exports and
 * registers them. An earlier installation of the same path is withdrawn first, and the code gets
 * fresh globals. Besides the exported features a marker is registered, and when that leaves the
 * container, the timers, listeners and the like that the code has started end. The journal is told
 * of the steps, from loading to loaded or gone. Failures of the code or of its registration come
 * back as results, after what was registered has been withdrawn.
 */
import { instancePurgeCallbackToken } from "#core/container/extension-tokens.ts";
import { type Feature, getFeature, isFeature } from "#core/container/features/feature.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { retryFailedContributionsInjectionToken } from "#core/failures/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  extensionDependencyPackageJsonInjectionToken,
  UnfitRangeError,
} from "#extensions/kit/contracts.ts";
import {
  containerOfWindowInjectionToken,
  type Extension,
  type InstallationError,
  type RegisterFeatures,
} from "../contracts.ts";
import { readExtensionCodeInjectable } from "../extension-code.ts";
import { activityJournalInjectable } from "./activity-journal.ts";
import { listenersOfExtensionsInjectable } from "./event-listeners.ts";
import { type ExtensionGlobals, globalsOfInjectable } from "./globals.ts";
import { installationErrors } from "./installation-errors.ts";
import { installationsByExtensionInjectable } from "./installations.ts";
import { loadHostPackagesInjectable } from "./load-host-packages.ts";
import { logExtensionInstallationInjectable } from "./log-installation.ts";
import { rememberNameOfExtensionInjectable } from "./remembered-names.ts";
import {
  PreImportCallbackForExtensionError,
  requireFunctionFactoryInjectable,
} from "./require-function.ts";
import { watchWindowContentInjectable } from "./window-failures.ts";

/** What the code of an extension throws, or what it imports. */
const toFailureOfCode = (error: unknown) =>
  error instanceof PreImportCallbackForExtensionError && error.cause instanceof UnfitRangeError
    ? installationErrors.unfitRange(error.message)
    : installationErrors.failingCode(getMessageOfError(error));

/** Features may be exported by their names, in a default export, or as the module itself. */
const getFeaturesIn = (exports: unknown): readonly Feature[] => {
  if (!isObject(exports)) {
    return [];
  }

  const candidates = [
    exports,
    ...Object.values(exports),
    ...Object.values(Object(Object(exports).default)),
  ];

  // For `{ a: F, default: [F, G] }` the candidates are the module, `F`, the list, and then `F` and
  // `G`. The set drops the second `F`, and the filter leaves the two features. A missing default
  // becomes an empty object, and so adds nothing.
  return [...new Set(candidates)].filter(isFeature);
};

/** Runs the code of an extension, and gives the features that it exports. */
export const runExtensionInjectable = make("run-extension", (di) => {
  const loadHostPackages = di.inject(loadHostPackagesInjectable);
  const readExtensionCode = di.inject(readExtensionCodeInjectable);
  const getRequireFunction = di.inject(requireFunctionFactoryInjectable);
  const journal = di.inject(activityJournalInjectable);

  return async (
    extension: Extension,
    globals: ExtensionGlobals,
  ): Promise<Result<readonly Feature[], InstallationError>> => {
    const { packageJsonPath, packageJson } = extension;
    const { main: entrypoint } = packageJson;

    if (typeof entrypoint !== "string" || entrypoint === "") {
      return installationErrors.noEntrypoint(packageJsonPath);
    }

    await loadHostPackages();
    const served = di
      .injectMany(extensionDependencyPackageJsonInjectionToken)
      .map(({ name }) => name);
    const code = await readExtensionCode({ packageJsonPath, entrypoint, served });

    if (!code.isOk) {
      return installationErrors.unreadableEntrypoint(entrypoint, getMessageOfError(code.error));
    }

    let exports: unknown;
    // It stays so until its features are registered, which follows at once.
    journal.running(packageJsonPath);

    // What the entrypoint throws as it loads becomes a failed result, so that the caller can undo
    // the installation.
    try {
      exports = getRequireFunction(extension, code.value, globals).loadEntrypoint();
    } catch (error) {
      return toFailureOfCode(error);
    }

    const features = getFeaturesIn(exports);

    if (features.length > 0) {
      return result.ok(features);
    }

    // `{ a: 1 }` counts as exporting something that is no feature. `{}`, or a value that is no
    // object, counts as exporting nothing.
    return isObject(exports) && Object.keys(exports).length > 0
      ? installationErrors.noFeatureExported(entrypoint)
      : installationErrors.nothingExported(entrypoint);
  };
});

/** When this feature leaves the container, all that the extension has started ends. */
const getInstallationFeature = (packageJsonPath: string, stopWhatItStarted: Disposer) => {
  // The path in the ids keeps the markers of different extensions apart in one container. The
  // instance carries the disposer, and the callback below gets it from there.
  const marker = getInjectable({
    id: `extension-installation-marker:${packageJsonPath}`,
    instantiate: () => ({ stopWhatItStarted }),
  });

  const stopOnLeaving = getInjectable({
    id: `extension-installation-stop-on-leaving:${packageJsonPath}`,
    injectionToken: instancePurgeCallbackToken.for(marker),
    instantiate:
      () =>
      ({ instance }) =>
        instance.stopWhatItStarted(),
  });

  return {
    marker,
    feature: getFeature({
      id: `extension-installation:${packageJsonPath}`,
      register: (di) => di.register(marker, stopOnLeaving),
    }),
  };
};

export const installExtensionAsFeatureInjectable = make("install-extension-as-feature", (di) => {
  const installations = di.inject(installationsByExtensionInjectable);
  const globalsOf = di.inject(globalsOfInjectable);
  const listeners = di.inject(listenersOfExtensionsInjectable);
  const runExtension = di.inject(runExtensionInjectable);
  const journal = di.inject(activityJournalInjectable);
  const log = di.inject(logExtensionInstallationInjectable);

  return async (
    extension: Extension,
    registerFeatures: RegisterFeatures,
  ): Promise<Result<Extension, InstallationError>> => {
    const { packageJsonPath, id: name } = extension;
    const container = di.inject(containerOfWindowInjectionToken);

    // Its ids are taken until then.
    installations.get(packageJsonPath)?.withdraw();

    // Each installation needs its own, since globals that have been stopped start nothing more.
    const globals = globalsOf(packageJsonPath);
    // This runs when the marker leaves, and directly after a failure. Both may happen for one
    // installation, as a second run finds nothing left to end.
    const stopWhatItStarted = () => {
      globals.stop();
      listeners.removeAllOf(packageJsonPath);
    };
    const { feature, marker } = getInstallationFeature(packageJsonPath, stopWhatItStarted);
    const registered = disposer();

    // An error is logged instead of thrown, so an extension that fails as it leaves does not keep
    // its next installation from going on.
    const withdraw = () => {
      try {
        registered();
      } catch (error) {
        log.failure(`"${packageJsonPath}" left, but failed as it did: ${getMessageOfError(error)}`);
      }
    };

    const installation = {
      name,
      registerFeatures,
      isRegistered: () => container.hasRegistrations(marker),
      features: [] as readonly Feature[],
      withdraw,
    };
    // The entry is there before the code runs, and stays after a failure. So being in the map does
    // not mean that an extension runs; `isRegistered` tells that, by asking the container for the
    // marker.
    installations.set(packageJsonPath, installation);
    listeners.start();
    di.inject(watchWindowContentInjectable).start();
    journal.loading(packageJsonPath);

    const install = async (): Promise<Result<Extension, InstallationError>> => {
      const exported = await runExtension(extension, globals);

      if (!exported.isOk) {
        return exported;
      }

      installation.features = [...exported.value, feature];

      try {
        // The marker goes in alone and first, so what stops the extension is in place if
        // registering its own features throws.
        registered.push(registerFeatures([feature]));
        // Only an instance that is there is told of when it leaves.
        container.inject(marker);
        registered.push(registerFeatures(exported.value));
        // What could not be made may have taken a whole bar or list along.
        registered.push(di.inject(retryFailedContributionsInjectionToken));
      } catch (error) {
        // Looks for another path with the same name that is registered now. If "x" runs from one
        // folder and fails to register from a second, the message names the first. Entries left by
        // failed installations do not count.
        const twin = Array.from(installations).find(
          ([path, other]) =>
            path !== packageJsonPath && other.name === name && other.isRegistered(),
        );

        return installationErrors.failingRegistration(
          twin
            ? `"${name}" runs already, from "${twin[0]}". Only one extension of a name can run.`
            : getMessageOfError(error),
        );
      }

      // Nothing waits for this, so remembering the name does not delay the outcome.
      void di.inject(rememberNameOfExtensionInjectable)(name, exported.value);

      return result.ok(extension);
    };

    const outcome = await install();

    if (outcome.isOk) {
      journal.loaded(packageJsonPath);
    } else {
      // If it failed before the marker was made, no marker leaves the container to stop what the
      // code has started. So that is done here directly as well.
      withdraw();
      stopWhatItStarted();
      journal.gone(packageJsonPath);
    }

    return outcome;
  };
});
