/*
 * Installs verified experiments as extensions, uninstalls them, and brings the remembered ones
 * back at application start. An installation first has the files verified, then asks for the path
 * of their `package.json`, then hands that path to the extension runtime. Three shared states go
 * with it: the map of statuses for display, the persisted set of ids to install at the next start,
 * and the set of paths verified in this window. Failures end in the status map, the log, a
 * notification and telemetry, not in a rejection, so callers read the status to learn the outcome.
 */
import { observable, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import {
  getBasenameOfPathInjectionToken,
  getDirnameOfPathInjectionToken,
  isLogicalChildPathInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { getInjectable, lifecycleEnum, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { asInternalExtensionDependencyGrant } from "#extensions/kit/contracts.ts";
import {
  extensionStoreInjectionToken,
  installExtensionDirectlyInjectionToken,
  registerExtensionFeaturesInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { removePathInjectable } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  LabExperimentSecurityError,
  labExperimentIsSecureInjectionToken,
  labExperimentPackageJsonPathInjectionToken,
  labExperimentsInjectionToken,
} from "../contracts.ts";
import { labFolderInjectable } from "./verified-experiments.ts";

/**
 * Only the failed statuses have an `error`. The union makes code check the type, or the presence
 * of that field, before reading the message.
 */
export type ExperimentStatus =
  | { readonly type: "not-installed" | "not-loaded" | "downloading" | "installing" | "installed" }
  | {
      readonly type: "security-failed" | "install-failed" | "download-failed";
      readonly error: string;
    };

/** The states of experiments, by their ids. What is not in it is not installed. */
export const experimentInstallationStatusMapInjectable = make(
  "experiment-installation-status-map",
  () => observable.map<string, ExperimentStatus>([], { deep: false }),
);

/**
 * Holds ids, not paths or versions, so the next start takes whichever release the catalog names
 * then.
 */
export const installedExperimentsPersistedStateInjectable = make(
  "installed-experiments-persisted-state",
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["lab-experiment-catalog", "installed-experiments"],
      observable.set<string>([], { deep: false }),
    ),
);

/**
 * Gives a promise of the set, so users of it must wait before they read or change it. Changes
 * belong in an action, as the set is observable.
 */
export const installedExperimentsStateInjectable = make("installed-experiments-state", (di) =>
  di.inject(installedExperimentsPersistedStateInjectable).promise(),
);

/** The paths of the `package.json` of those that passed verification in this window. */
export const verifiedExperimentInstallationsInjectable = make(
  "verified-experiment-installations",
  () => observable.set<string>(),
);

export const verifiedExperimentInternalTierGrantInjectable = asInternalExtensionDependencyGrant({
  id: "verified-experiment-internal-tier-grant",
  instantiate: (di) => {
    const getVerified = di.inject(verifiedExperimentInstallationsInjectable);

    return () =>
      ({ packageJsonPath }) =>
        getVerified().has(packageJsonPath);
  },
});

/** Nobody watches experiments: what changes after they were verified must not run. */
export const experimentInstalledExtensionKindInjectable = getInjectable({
  id: "experiment-installed-extension-kind",
  injectionToken: extensionStoreInjectionToken,
  instantiate: (di) => {
    const getDirname = di.inject(getDirnameOfPathInjectionToken);

    // Works the id out of the path, which ends in id, release and file name. For
    // "lab-experiments/rockets/r2/package.json" the two directory steps give
    // "lab-experiments/rockets", whose base name is "rockets". A change in the layout of the
    // folders must be followed here.
    const change = async (packageJsonPath: string, isInstalled: boolean): Promise<void> => {
      const id = di.inject(getBasenameOfPathInjectionToken)(
        getDirname(getDirname(packageJsonPath)),
      );
      const installed = await di.inject(installedExperimentsStateInjectable);
      runInAction(() => (isInstalled ? installed.add(id) : installed.delete(id)));
    };

    return {
      installedAs: "experiment",
      isWatched: false,
      // Claims a path by its place alone: whatever lies in the lab folder counts as an experiment.
      // It doesn't tell whether the files were verified.
      has: async (packageJsonPath) =>
        di.inject(isLogicalChildPathInjectionToken)(
          await di.inject(labFolderInjectable),
          packageJsonPath,
        ),
      // Disabling and turning off both make the experiment forgotten for the next start. Its files
      // stay on the disk, unlike after an uninstall.
      disable: (packageJsonPath) => change(packageJsonPath, false),
      turnOff: (packageJsonPath) => change(packageJsonPath, false),
      // Remembers the id again, so the next start installs it if the catalog still offers it.
      // Nothing is verified or installed at this point.
      tryAgain: (packageJsonPath) => change(packageJsonPath, true),
    };
  },
});

/**
 * Transient, so each injection runs the registration for the features passed to it instead of
 * returning an earlier result.
 */
export const experimentsScopeInjectable = getInjectable({
  id: "experiments-scope",
  lifecycle: lifecycleEnum.transient,
  instantiate: (di, features: readonly Feature[]) =>
    runInAction(() => di.inject(registerExtensionFeaturesInjectionToken)(features)),
});

type Options = { readonly experimentName?: string; readonly userInteraction?: boolean };

/**
 * Derived from the statuses that carry an error, so `fail` can't be called with a status such as
 * "installed".
 */
type FailureType = Extract<ExperimentStatus, { readonly error: string }>["type"];

/**
 * Wraps the write in an action, which lets asynchronous code call it after a wait without an
 * action of its own.
 */
export const setExperimentStatusInjectable = make("set-experiment-status", (di) => {
  const statuses = di.inject(experimentInstallationStatusMapInjectable);

  return (id: string, status: ExperimentStatus): void =>
    runInAction(() => {
      statuses.set(id, status);
    });
});

/** Verifies an experiment and lets it run. What became of it stands in the map of statuses. */
export const installExperimentInjectable = make("install-experiment", (di) => {
  const setStatus = di.inject(setExperimentStatusInjectable);
  const verified = di.inject(verifiedExperimentInstallationsInjectable);

  // Reports one failure everywhere it is needed. Telemetry distinguishes only two outcomes:
  // "security-failed" becomes "install-blocked-insecure", and the other types become
  // "install-error".
  const fail = (id: string, type: FailureType, error: string, options: Options) => {
    const { experimentName, userInteraction = false } = options;
    const text = `Failed to install experiment "${id}": ${error}`;
    setStatus(id, { type, error });
    di.inject(logErrorInjectionToken)(`[lab-experiments] ${text}`);

    // Takes the first registered way to show an error, and shows nothing when there is none. The
    // log has the text in either case.
    di.injectMany(showErrorNotificationInjectionToken)[0]?.(text);

    di.inject(tellTelemetryInjectionToken)({
      name: "lab-experiment-catalog",
      action: type === "security-failed" ? "install-blocked-insecure" : "install-error",
      userInteraction,
      params: { experimentId: id, ...(experimentName && { experimentName }), error },
    });
  };

  // Resolves after a failure too. The steps are in a fixed order: nothing reaches the extension
  // runtime before verification has passed.
  return async (id: string, options: Options = {}): Promise<void> => {
    try {
      await di.inject(labExperimentIsSecureInjectionToken)(id);
    } catch (error) {
      // A file that couldn't be downloaded also counts as a security error, since verification
      // throws that class for it. "install-failed" is left for other errors, such as a failure to
      // remove the folder.
      const isInsecure = error instanceof LabExperimentSecurityError;

      return fail(
        id,
        isInsecure ? "security-failed" : "install-failed",
        getMessageOfError(error),
        options,
      );
    }

    let packageJsonPath: string;

    try {
      // Rejects if the entry or the file has gone since the verification, which ends as
      // "download-failed".
      packageJsonPath = await di.inject(labExperimentPackageJsonPathInjectionToken)(id);
    } catch (error) {
      return fail(id, "download-failed", getMessageOfError(error), options);
    }

    setStatus(id, { type: "installing" });
    // The path is in the set before the runtime starts on it, and is taken out again if the
    // installation fails, so no failed installation stays listed as verified.
    runInAction(() => verified.add(packageJsonPath));
    const installed = await di.inject(installExtensionDirectlyInjectionToken)(
      packageJsonPath,
      (features) => di.inject(experimentsScopeInjectable, features),
    );

    if (!installed.isOk) {
      runInAction(() => verified.delete(packageJsonPath));

      return fail(id, "install-failed", installed.error.message, options);
    }

    setStatus(id, { type: "installed" });

    // Only an installation that a user asked for is announced. The one at application start passes
    // no options and stays silent.
    for (const show of options.userInteraction
      ? di.injectMany(showSuccessNotificationInjectionToken)
      : []) {
      show(`Experiment installed "${options.experimentName ?? id}"`);
    }
  };
});

/** Takes an experiment out of every window, and forgets it. */
export const uninstallExperimentInjectable = make(
  "uninstall-experiment",
  (di) =>
    async ({ id, name }: { readonly id: string; readonly name: string }): Promise<void> => {
      // Asked for before the folder is removed, because the lookup rejects once the file is gone.
      // It also rejects when the catalog lacks the experiment, and then the uninstall goes on
      // without a path.
      const packageJsonPath = await di
        .inject(labExperimentPackageJsonPathInjectionToken)(id)
        .catch(() => undefined);
      const installed = await di.inject(installedExperimentsStateInjectable);
      const verified = di.inject(verifiedExperimentInstallationsInjectable);

      // Without a path the runtime has nothing to be told. The id is still forgotten and the
      // folder still removed.
      if (packageJsonPath !== undefined) {
        di.inject(uninstallExtensionInjectionToken)({ packageJsonPath }, name);
      }

      // One action for both sets, so observers don't see one changed without the other.
      runInAction(() => {
        installed.delete(id);
        verified.delete(packageJsonPath ?? "");
      });
      di.inject(setExperimentStatusInjectable)(id, { type: "not-installed" });
      // Removes the folder of the id, not just that of one release, so files of earlier releases
      // go with it.
      await di.inject(removePathInjectable)(
        di.inject(joinPathsInjectionToken)(await di.inject(labFolderInjectable), id),
      );

      di.injectMany(showSuccessNotificationInjectionToken)[0]?.(`Experiment uninstalled "${name}"`);

      di.inject(tellTelemetryInjectionToken)({
        name: "lab-experiment-catalog",
        action: "uninstall",
        userInteraction: true,
        params: { experimentId: id, experimentName: name },
      });
    },
);

export const installExperimentsAtApplicationStartInjectable = make(
  "install-experiments-at-application-start",
  (di) => async (): Promise<void> => {
    const setStatus = di.inject(setExperimentStatusInjectable);
    // Waits for the persisted ids, as everything below depends on them.
    const installed = await di.inject(installedExperimentsStateInjectable);

    // Without remembered experiments the catalog isn't fetched at application start.
    if (installed.size === 0) {
      return;
    }

    // Safe mode runs nothing but marks the remembered ones, so the catalog page can offer to
    // uninstall them.
    if (di.inject(isSafeModeInjectionToken)) {
      for (const id of installed) {
        setStatus(id, { type: "not-loaded" });
      }

      return;
    }

    let offered: readonly string[];

    try {
      // Besides naming what is offered, this fills the cached catalog in which verification finds
      // each entry. Without it each installation below would fail.
      offered = await di.inject(labExperimentsInjectionToken)();
    } catch (error) {
      di.inject(logErrorInjectionToken)(
        `[lab-experiments] Failed to fetch experiment catalog: ${getMessageOfError(error)}`,
      );

      // The ids stay in the set, so the next start tries them again.
      for (const id of installed) {
        setStatus(id, { type: "download-failed", error: getMessageOfError(error) });
      }

      return;
    }

    // Goes through a copy, because the loop deletes ids from the set itself.
    for (const id of [...installed]) {
      if (offered.includes(id)) {
        // Waited for one at a time. A failed installation doesn't reject, so it doesn't keep the
        // next ones from their turn, and its id stays remembered.
        await di.inject(installExperimentInjectable)(id);
        continue;
      }

      // Forgets an experiment that the catalog has dropped, and tells the user. Its files aren't
      // touched here.
      runInAction(() => installed.delete(id));

      di.injectMany(showInfoNotificationInjectionToken)[0]?.(
        `Experiment "${id}" is no longer available in the catalog.`,
      );
    }
  },
);

export const installExperimentsAtApplicationStartInjectableBunch = getInstantInjectableBunch({
  id: "lab-experiment-catalog.install-experiments-at-application-start",
  windows: ["application"],
  run: {
    instantiate: (di) => () => async () => {
      await di.inject(installExperimentsAtApplicationStartInjectable)()();

      return () => {};
    },
  },
});
