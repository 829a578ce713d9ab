/*
 * Builds the list of registry extensions in two steps. The first merges the installed extensions,
 * the installations under way and the failures of pushed extensions into plain entries sorted by
 * name. The second turns each entry into the record that the installed-extensions contract asks
 * for, adding registry metadata, available updates and the actions allowed in its state. Both
 * steps are computed values over observables, so a change of phase, runtime status or permission
 * flows through to the records. Setup is asynchronous because the installed state must be loaded
 * before either can be built.
 */
import { sumBy } from "es-toolkit";
import { computed } from "mobx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  type InstalledExtensionRecord,
  type InstalledExtensionStatus,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import {
  extensionInstallationIsBlockedInjectionToken,
  extensionRuntimeStatusInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { toWithheldUpdate } from "../fitting-versions.ts";
import type { InstallationPhase } from "../installed-extension.ts";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { downloadsOfPublicExtensionInjectable } from "./downloads.tsx";
import {
  installationFailuresInjectable,
  installationPhasesInjectable,
  installedPublicExtensionsStateInjectable,
} from "./installed-state.ts";
import { openDetailsOfPublicExtensionInjectable } from "./opening-details.ts";
import { setPublicExtensionDisabledInjectable } from "./turning-on.ts";
import { offeredAvailabilityInjectable, publicExtensionUpdatesInjectable } from "./updates.ts";

type InstalledPublicExtensionEntry = {
  readonly name: string;
  readonly version?: string | undefined;
  readonly description?: string | undefined;
  /**
   * Set only for installed entries. The record's image directory is derived from it:
   * "/x/tools/package.json" becomes "/x/tools".
   */
  readonly packageJsonPath?: string | undefined;
  readonly status: InstalledExtensionStatus;
  readonly errorMessage?: string | undefined;
  readonly phase?: InstallationPhase | undefined;
  /**
   * True only while the organization's push is in force, which takes away uninstalling and, as a
   * rule, disabling.
   */
  readonly pushed: boolean;
  readonly withheldBecause?: string | undefined;
  /** It took a window down, and nothing else holds it back. */
  readonly mayTryAgain?: boolean;
  readonly pinned: boolean;
};

/** The extensions that are installed from the registry, and those on their way, by name. */
export const installedPublicExtensionListInjectable = make(
  "installed-public-extension-list",
  async (di) => {
    const extensions = await di.inject(installedPublicExtensionsStateInjectable);
    const phases = di.inject(installationPhasesInjectable);
    const failures = di.inject(installationFailuresInjectable);
    const getRuntimeStatus = di.inject(extensionRuntimeStatusInjectionToken);
    // This is a plain value read once, unlike the permissions, which are observed. Where
    // installation is blocked, no entry counts as pushed, so the limits on pushed extensions don't
    // apply.
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const { permissionFor } = di.inject(extensionGovernanceInjectionToken);

    const isPushed = (name: string) => {
      const permission = permissionFor(name).get();

      return permission.permitted && permission.pushed;
    };

    return computed((): readonly InstalledPublicExtensionEntry[] => {
      const installed = Array.from(
        extensions.values(),
        (extension): InstalledPublicExtensionEntry => {
          const { name, version, description, packageJsonPath } = extension;
          const running = getRuntimeStatus(packageJsonPath).get();
          // A withholding reason takes precedence over the reason for having been turned off.
          // `mayTryAgain` below compares the outcome with the first: with only `turnedOffBecause`
          // set they differ and it is true, while with both set, or neither, they are equal and it
          // is false.
          const withheldBecause = extension.withheldBecause ?? extension.turnedOffBecause;
          const ownStatus = extension.disabled ? "disabled" : undefined;

          // The status is settled in order: withheld, then disabled by choice, then what the
          // runtime reports, and "not-loaded" when it reports nothing. A disabled extension
          // therefore shows as disabled even if the runtime still has a status for it. An error
          // from the runtime likewise comes before a stored installation failure.
          return {
            name,
            version,
            description,
            packageJsonPath,
            status: withheldBecause ? "withheld" : (ownStatus ?? running?.status ?? "not-loaded"),
            errorMessage: running?.errorMessage ?? failures.get(name)?.message,
            phase: phases.get(name)?.phase,
            pushed: isPushed(name) && !isBlocked,
            withheldBecause,
            mayTryAgain: withheldBecause !== extension.withheldBecause,
            pinned: extension.pinned === true,
          };
        },
      );
      // An installed extension that is being updated has a phase too, but it already carries that
      // in its own entry. Skipping it here keeps each name to a single entry.
      const beingInstalled = Array.from(phases)
        .filter(([name]) => !extensions.has(name))
        .map(([name, { phase, version }]) => ({
          name,
          version,
          phase,
          status: "installing" as const,
          pushed: false,
          pinned: false,
        }));
      // Failures are listed on their own only for pushed extensions that are neither installed nor
      // in progress. A retry moves the name to the group above, and the failure of an extension
      // that isn't pushed adds no entry.
      const failed = Array.from(failures)
        .filter(([name]) => !extensions.has(name) && !phases.has(name) && isPushed(name))
        .map(([name, { message, version }]) => ({
          name,
          version,
          status: "failed" as const,
          errorMessage: message,
          pushed: !isBlocked,
          pinned: false,
        }));

      return [...installed, ...beingInstalled, ...failed].sort((one, other) =>
        one.name.localeCompare(other.name),
      );
    });
  },
);

/**
 * A new installation phase fails type checking until it has a text here.
 */
export const activityTexts: Readonly<Record<InstallationPhase, string>> = {
  resolving: "Looking for its versions",
  downloading: "Downloading",
  "installing-dependencies": "Installing what it needs",
  installing: "Starting",
};

export const pushedByOrganization =
  "Your organization installs this extension. It can't be turned off or uninstalled here.";

export const publicInstalledExtensionRecordsInjectable = getInjectable({
  id: "public-installed-extension-records",
  injectionToken: installedExtensionRecordsInjectionToken,
  instantiate: async (di) => {
    const entries = await di.inject(installedPublicExtensionListInjectable);
    const getAvailability = di.inject(offeredAvailabilityInjectable);
    const { documentOf } = di.inject(publicExtensionUpdatesInjectable);
    const setDisabled = di.inject(setPublicExtensionDisabledInjectable);
    const openDetails = di.inject(openDetailsOfPublicExtensionInjectable);
    const website = di.inject(buildSettingInjectionToken, "OSTREL_NPM_WEBSITE");
    // Resolved only when an action is called, so building the records doesn't create the actions.
    const getActions = () => di.inject(publicExtensionActionsInjectable);

    return computed(() =>
      entries.get().map((entry): InstalledExtensionRecord => {
        const { name, version, status, phase, pushed, packageJsonPath } = entry;
        const isInstalling = status === "installing";
        // The availability has a single kind, so a record never offers an update and names one
        // that needs a newer Ostrel at the same time.
        const availability = getAvailability(name, pushed, status === "withheld");
        const document = documentOf(name);

        // An action left undefined is one the record doesn't offer. Disabling is missing while
        // installing, pushed or withheld, but `mayTryAgain` overrides all three, so an extension
        // turned off after taking a window down can be enabled again. Uninstalling has no such
        // exception: it depends only on installing and pushed, so a withheld extension can still
        // be removed.
        return {
          id: `public:${name}`,
          name,
          version,
          description: entry.description,
          author: document?.author,
          authorEmail: document?.authorEmail,
          repositoryUrl: document?.repositoryUrl,
          license: document?.license,
          // Nobody is asked for it before somebody looks.
          get totalDownloads() {
            const days = di.inject(downloadsOfPublicExtensionInjectable, name).get();

            // Undefined means the downloads aren't known, which is different from zero: days of 3
            // and 4 give 7, and an empty list gives 0.
            return days && sumBy(days, ({ downloads }) => downloads);
          },
          npmPage: website ? `${website}/package/${name}` : undefined,
          origin: "Public",
          status,
          errorMessage: entry.errorMessage,
          withheldBecause: entry.withheldBecause,
          activity: phase && activityTexts[phase],
          pushed,
          imageSource: packageJsonPath
            ? { directoryPath: packageJsonPath.replace(/[\\/]package\.json$/, "") }
            : undefined,
          setDisabled:
            (isInstalling || pushed || status === "withheld") && !entry.mayTryAgain
              ? undefined
              : (disabled, uiOrigin, options) =>
                  disabled
                    ? setDisabled(name, true, { uiOrigin, ...options })
                    : getActions().enable({ name, uiOrigin }),
          uninstall:
            isInstalling || pushed
              ? undefined
              : (uiOrigin) => getActions().uninstall({ name, uiOrigin }),
          removalBlockedBecause: pushed && status !== "failed" ? pushedByOrganization : undefined,
          openDetails: (uiOrigin) => openDetails({ name, uiOrigin }),
          availableUpdate:
            availability?.kind === "update"
              ? {
                  version: availability.version,
                  toFit: availability.because === "to-fit",
                  toPermit: availability.because === "to-permit",
                }
              : undefined,
          pinnedVersion: entry.pinned || undefined,
          updateNeedingNewerOstrel:
            availability?.kind === "needs-newer-ostrel"
              ? { version: availability.version, reason: availability.reason }
              : undefined,
          updateWithheld: toWithheldUpdate(availability),
        };
      }),
    );
  },
});
