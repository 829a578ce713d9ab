/*
 * Replaces the installed version of a public extension with another one from the registry. A
 * request first waits for its turn on the extension, then fetches the registry document and has a
 * version decided on. That version is downloaded beside the old one, and the installed record is
 * read again, as it may have changed during the download. An extension that may run is started in
 * its new version before the old one is deleted, so a failed start can still be undone by
 * broadcasting the old record again.
 */
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { showSuccessNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { fetchRegistryDocumentInjectable } from "#extensions/registry/contracts.ts";
import {
  loadHostPackagesInjectionToken,
  showErrorOfExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { mayRun } from "#extensions/runtime/stored-extensions/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import { removeOtherVersionsInjectable, removePackageInjectable } from "../versions-on-disk.ts";
import { downloadPublicExtensionVersionInjectable } from "./downloading.ts";
import {
  installedPublicExtensionsStateInjectable,
  persistInstalledPublicExtensionInjectable,
  reportInstallationFailureInjectable,
  setInstallationPhaseInjectable,
} from "./installed-state.ts";
import { showMarketplaceInfoInjectable } from "./installing.ts";
import { broadcastPublicExtensionInstallationInjectable } from "./installing-everywhere.ts";
import { rememberOwnVersionInjectable } from "./own-versions.ts";
import { workOnPublicExtensionInjectable } from "./reserving.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { decideOnUpdateInjectable, whyItStays } from "./update-decision.ts";
import { isPushedInjectable, publicExtensionUpdatesInjectable } from "./updates.ts";

type UpdateRequest = {
  readonly name: string;
  readonly uiOrigin: string;
  /**
   * Counts as false when left out, and then telemetry takes the update for an action of the user.
   */
  readonly automatic?: boolean;
  /** Chosen by the user. */
  readonly toVersion?: string | undefined;
};

/**
 * Gives the verb and the ending of the success message. For "to-permit" it reads "x was switched
 * from 1.3.0 to 1.2.0, the newest version your organization allows."
 */
const getOutcome = (because: string) => {
  switch (because) {
    case "chosen":
      return ["switched", ", as you chose"];
    case "to-permit":
      return ["switched", ", the newest version your organization allows"];
    default:
      return ["updated", ""];
  }
};

/** Puts another version in the place of an installed extension. The old one is there until the new one runs. */
export const updatePublicExtensionFromRegistryInjectable = make(
  "update-public-extension-from-registry",
  (di) => {
    const setPhase = di.inject(setInstallationPhaseInjectable);
    const tell = di.inject(tellOfMarketplaceInjectable);
    const showInfo = di.inject(showMarketplaceInfoInjectable);
    const broadcast = di.inject(broadcastPublicExtensionInstallationInjectable);

    // A failure is only logged: the right version is already in place by then, and a leftover
    // folder does not undo that.
    const removeAllBut = async (name: string, version: string) => {
      const removed = await di.inject(removeOtherVersionsInjectable)({ name, version });

      if (!removed.isOk) {
        di.inject(logWarningInjectionToken)(
          `[public-extensions] Could not remove the old version of ${name}: ${removed.error}`,
        );
      }
    };

    const update = async (
      installed: InstalledPublicExtension,
      { name, uiOrigin, automatic = false, toVersion }: UpdateRequest,
    ): Promise<void> => {
      // Goes into telemetry and into the new record. An update without an explicit version
      // therefore ends an earlier pin.
      const pinned = toVersion !== undefined;
      const fromVersion = installed.version;

      // Falls back to the requested version, for failures that come before a version was decided
      // on.
      const tellError = (reason: string, version = toVersion) =>
        tell("update-error", !automatic, {
          extensionName: name,
          fromVersion,
          toVersion: version,
          uiOrigin,
          pinned,
          reason,
        });

      // Ends without a change and without an error shown to the user, though telemetry still gets
      // the reason as an "update-error".
      const stay = (why: string, reason: string, version?: string) => {
        setPhase(name);
        showInfo(`${name} ${fromVersion} stays: ${why}`, `public-extension-up-to-date:${name}`);
        tellError(reason, version);
      };

      // The reason is part of the notification id, so different failures of one extension have
      // different ids.
      const fail = (message: string, reason: string, version?: string) => {
        setPhase(name);
        di.inject(reportInstallationFailureInjectable)(
          name,
          message,
          `public-extension-${reason}:${name}`,
          version,
        );
        tellError(reason, version);
      };

      // Both loads run side by side. Only the document is used here; the host packages are merely
      // waited for before the decision.
      const [document] = await Promise.all([
        di.inject(fetchRegistryDocumentInjectable)(name),
        di.inject(loadHostPackagesInjectionToken)(),
      ]);

      if (!document.isOk) {
        return fail(`Failed to update ${name}: ${document.error}`, "registry-unreachable");
      }

      const decision = di.inject(decideOnUpdateInjectable)(installed, document.value, toVersion);

      // No decision at all is told as "up-to-date". The version told is the one the user asked
      // for, or else the one the decision names.
      if (decision?.kind !== "update") {
        return stay(
          whyItStays(decision),
          decision?.kind ?? "up-to-date",
          toVersion ?? decision?.version,
        );
      }

      const { version, because } = decision;

      // A withheld extension moves only to a version the user chose or to one that the
      // organization permits. If 2.0.0 is decided on for another reason, the extension stays and
      // "withheld" is told together with 2.0.0.
      if (installed.withheldBecause !== undefined && !pinned && because !== "to-permit") {
        return stay("your organization holds it back.", "withheld", version);
      }

      const downloaded = await di.inject(downloadPublicExtensionVersionInjectable)({
        name,
        version,
        integrity: document.value.versions[version]?.integrity ?? "",
      });

      if (!downloaded.isOk) {
        return fail(downloaded.error.message, downloaded.error.id, version);
      }

      // It may have been turned off, held back or uninstalled meanwhile.
      const before = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);

      // Uninstalled during the download: without a record nothing would refer to the new files, so
      // the whole package goes, and the update ends without a message.
      if (!before) {
        await di.inject(removePackageInjectable)(name);

        return;
      }

      // An automatic update of a pushed extension is about to overwrite the user's pin, so the
      // pinned record is remembered first.
      if (automatic && before.pinned && di.inject(isPushedInjectable)(name)) {
        await di.inject(rememberOwnVersionInjectable)(before);
      }

      const { description, keywords, ungoverned, packageJsonPath } = downloaded.value;
      // Builds on the record read after the download, so changes made meanwhile survive. What
      // turned the old version off or was noted as broken does not carry over to the new one.
      const after = {
        ...before,
        version,
        packageJsonPath,
        description,
        keywords,
        ungoverned: ungoverned || undefined,
        pinned: pinned || undefined,
        turnedOffBecause: undefined,
        brokenVersion: undefined,
      };

      // An extension that may not run is not started, only stored under its new version.
      if (mayRun(after)) {
        setPhase(name, "installing", version);
        const started = await broadcast({
          ...after,
          replaces: before.packageJsonPath,
          silent: true,
        });

        // The way back is the same broadcast with the roles exchanged: the old record replaces the
        // new path and notes the failed version as broken. The new files are deleted only after
        // that.
        if (!started.isOk) {
          setPhase(name, "installing", fromVersion);
          await broadcast({
            ...before,
            brokenVersion: version,
            replaces: packageJsonPath,
            silent: true,
          });
          await removeAllBut(name, fromVersion);

          di.inject(showErrorOfExtensionInjectionToken)(
            name,
            `${name} ${version} does not run, so ${fromVersion} is back: ${started.error.message}`,
            { id: `public-extension-updated:${name}` },
          );

          return tellError(started.error.id, version);
        }
      } else {
        await di.inject(persistInstalledPublicExtensionInjectable)(after);
        setPhase(name);
      }

      const [verb, addition] = getOutcome(because);

      // Works without a provider of notifications. The id is the same as that of the message about
      // a failed start.
      di.injectMany(showSuccessNotificationInjectionToken)[0]?.(
        `${name} was ${verb} from ${fromVersion} to ${version}${addition}.`,
        {
          id: `public-extension-updated:${name}`,
        },
      );

      tell("update", !automatic, {
        extensionName: name,
        fromVersion,
        toVersion: version,
        uiOrigin,
        pinned,
        because,
      });
      // Comes last because the old files are needed for the way back until the new version runs.
      await removeAllBut(name, version);
      await di.inject(publicExtensionUpdatesInjectable).check(name, version);
    };

    // The installed record comes from the reservation, not from the caller. If nothing is
    // installed by then, the request ends quietly.
    return (request: UpdateRequest): Promise<void> =>
      di.inject(workOnPublicExtensionInjectable)(request.name, async (installed) => {
        if (installed) {
          await update(installed, request);
        }
      });
  },
);
