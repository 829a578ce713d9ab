/*
 * Installs an extension from the registry by a chain of steps: permission, registry document,
 * choice of a version, download, and then the broadcast that stores and starts it. A step that
 * fails goes through `fail` and ends the chain, so nothing is stored before the download has
 * succeeded. The whole chain runs inside the work reserved for the name, and is skipped if the
 * extension is installed already.
 */
import { make } from "#core/container/injectable.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { fetchRegistryDocumentInjectable } from "#extensions/registry/contracts.ts";
import { loadHostPackagesInjectionToken } from "#extensions/runtime/contracts.ts";
import { checkExplicitVersion, chooseFittingVersion } from "../fitting-versions.ts";
import { downloadPublicExtensionVersionInjectable } from "./downloading.ts";
import {
  reportInstallationFailureInjectable,
  setInstallationPhaseInjectable,
} from "./installed-state.ts";
import { broadcastPublicExtensionInstallationInjectable } from "./installing-everywhere.ts";
import { workOnPublicExtensionInjectable } from "./reserving.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import {
  policyOfVersionsInjectable,
  publicExtensionUpdatesInjectable,
  servedVersionsInjectable,
} from "./updates.ts";

export type InstallRequest = {
  readonly name: string;
  readonly description?: string | undefined;
  readonly uiOrigin: string;
  /** The organisation has it installed. */
  readonly pushed?: boolean;
  /** Chosen by the user. */
  readonly version?: string | undefined;
};

export const showMarketplaceInfoInjectable = make(
  "show-marketplace-info",
  (di) => (message: string, id: string) => {
    di.injectMany(showInfoNotificationInjectionToken)[0]?.(message, { id });
  },
);

/** Installs an extension that is not installed. Ends once it runs, or the user knows why it doesn't. */
export const installPublicExtensionFromRegistryInjectable = make(
  "install-public-extension-from-registry",
  (di) => {
    const setPhase = di.inject(setInstallationPhaseInjectable);
    const tell = di.inject(tellOfMarketplaceInjectable);

    const install = async ({
      name,
      description,
      uiOrigin,
      pushed = false,
      version: requested,
    }: InstallRequest): Promise<void> => {
      // A version that was asked for makes the installation a pinned one. The record holds true or
      // nothing, as false is turned into undefined below.
      const pinned = requested !== undefined;
      const showInfo = di.inject(showMarketplaceInfoInjectable);

      // The one way out for failures: clears the phase, keeps the message for the page, notifies
      // and tells telemetry. `version` falls back to the requested one, since before the choice no
      // other is known. For "pod-notes" and the id "not-permitted", the notification's id is
      // "public-extension-not-permitted:pod-notes".
      const fail = (message: string, id: string, reason: string, version = requested) => {
        setPhase(name);
        di.inject(reportInstallationFailureInjectable)(
          name,
          message,
          `public-extension-${id}:${name}`,
          version,
        );
        tell("install-error", !pushed, { extensionName: name, version, uiOrigin, pinned, reason });
      };

      // Asked before anything is fetched, so a forbidden extension causes no request to the
      // registry here. `get` takes the answer of this moment; a later change of the rules does not
      // stop an installation under way.
      const permission = di
        .inject(extensionGovernanceInjectionToken)
        .permissionFor(name, requested)
        .get();

      if (!permission.permitted) {
        return fail(permission.reason, "not-permitted", "not-permitted");
      }

      // Both are waited for at once, but just the document is used. The host packages are loaded
      // for their effect, and have to be there before the served versions are read below.
      const [document] = await Promise.all([
        di.inject(fetchRegistryDocumentInjectable)(name),
        di.inject(loadHostPackagesInjectionToken)(),
      ]);

      if (!document.isOk) {
        return fail(
          `Failed to install ${name}: ${document.error}`,
          "registry-unreachable",
          "registry-unreachable",
        );
      }

      const choice = {
        packument: document.value,
        hostServedVersions: di.inject(servedVersionsInjectable).get(),
      };
      // Without a requested version, one is chosen under the policy for this name, and an unfit
      // one is accepted as a last resort if the extension is pushed. With "1.2.0" requested, that
      // version alone is checked, and neither the policy nor the last resort is passed along.
      const chosen =
        requested === undefined
          ? chooseFittingVersion({
              ...choice,
              ...di.inject(policyOfVersionsInjectable)(name),
              unfitAsLastResort: pushed,
            })
          : checkExplicitVersion({ ...choice, version: requested });

      if (!chosen.found) {
        return fail(
          `${name} cannot be installed: ${chosen.reason}.`,
          "no-fitting-version",
          "no-fitting-version",
        );
      }

      const { version, unsatisfied, skippedLatest } = chosen;

      if (unsatisfied !== undefined) {
        showInfo(
          `Installing ${name} ${version} as your organization pushes it, though this Ostrel cannot run it: ${unsatisfied}.`,
          `public-extension-pushed-unfit:${name}`,
        );
      }

      const integrity = document.value.versions[version]?.integrity ?? "";
      const downloaded = await di.inject(downloadPublicExtensionVersionInjectable)({
        name,
        version,
        integrity,
      });

      // The error's id serves both the notification and telemetry. From here on the chosen version
      // is reported, which may differ from the requested one.
      if (!downloaded.isOk) {
        const { id, message } = downloaded.error;

        return fail(message, id, id, version);
      }

      // Said after the download, so that a failed one is not preceded by news of an installation.
      if (skippedLatest !== undefined) {
        showInfo(
          `Installing ${name} ${version} rather than the latest: ${skippedLatest}.`,
          `public-extension-skipped-latest:${name}`,
        );
      }

      const { keywords, ungoverned, packageJsonPath } = downloaded.value;
      // The broadcast clears this phase when it ends, so it is not reset here.
      setPhase(name, "installing", version);
      await di.inject(broadcastPublicExtensionInstallationInjectable)({
        name,
        version,
        description: description ?? downloaded.value.description,
        keywords,
        ungoverned: ungoverned || undefined,
        packageJsonPath,
        pushed,
        pinned: pinned || undefined,
      });
      tell("install", !pushed, { extensionName: name, version, uiOrigin, pinned });
      await di.inject(publicExtensionUpdatesInjectable).check(name, version);
    };

    // `installed` is looked at within the reserved work, not before it. A second request for the
    // same name therefore finds what the first has stored and does nothing.
    return (request: InstallRequest): Promise<void> =>
      di.inject(workOnPublicExtensionInjectable)(request.name, async (installed) => {
        if (!installed) {
          await install(request);
        }
      });
  },
);
