/*
 * Binds the marketplace's abilities to the injection tokens that other views use, so those views
 * need only the contracts. Installing and updating pass straight through to the shared actions,
 * while cloning, sharing and checking for updates add their own lookups, messages and telemetry.
 * Most collaborators are injected when a request is made, not when the function is provided.
 */
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import { ostrelUpdateInjectionToken } from "#extensions/installed/contracts.ts";
import { fetchRegistryDocumentInjectable } from "#extensions/registry/contracts.ts";
import { installUpdateInjectable } from "#shell/updates/contracts.ts";
import { getPublicExtensionLink } from "#spaces/share-links/contracts.ts";
import {
  checkForPublicExtensionUpdatesInjectionToken,
  clonePublicExtensionInjectionToken,
  installPublicExtensionInjectionToken,
  openPublicExtensionDetailsInjectionToken,
  sharePublicExtensionInjectionToken,
  updatePublicExtensionInjectionToken,
} from "../contracts.ts";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { showMarketplaceInfoInjectable } from "./installing.ts";
import { openDetailsOfPublicExtensionInjectable } from "./opening-details.ts";
import { publicExtensionSearchInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { publicExtensionUpdatesInjectable } from "./updates.ts";

// What the marketplace offers to other views

export const openPublicExtensionDetailsInjectable = provide(
  openPublicExtensionDetailsInjectionToken,
  (di) => di.inject(openDetailsOfPublicExtensionInjectable),
);

/**
 * The method is handed out detached from its object, so `install` must not rely on `this`. The
 * same holds for `update` below.
 */
export const installPublicExtensionInjectable = provide(
  installPublicExtensionInjectionToken,
  (di) => di.inject(publicExtensionActionsInjectable).install,
);

export const updatePublicExtensionInjectable = provide(
  updatePublicExtensionInjectionToken,
  (di) => di.inject(publicExtensionActionsInjectable).update,
);

/**
 * Callers give a request without a repository, so the address is looked up in the registry before
 * the shared clone action runs.
 */
export const clonePublicExtensionInjectable = provide(
  clonePublicExtensionInjectionToken,
  (di) => async (request) => {
    const found = await di.inject(fetchRegistryDocumentInjectable)(request.name);
    const repositoryUrl = found.isOk ? found.value.repositoryUrl : undefined;

    if (repositoryUrl) {
      await di.inject(publicExtensionActionsInjectable).clone({ ...request, repositoryUrl });
    } else {
      // Two cases end here: the document was read but has no repository, or the lookup itself
      // failed, and each gets its own text. With no notifier registered, the optional call does
      // nothing.
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(
        found.isOk
          ? `${request.name} names no repository to clone.`
          : `Could not clone ${request.name}: ${found.error}`,
      );
    }
  },
);

export const sharePublicExtensionInjectable = provide(
  sharePublicExtensionInjectionToken,
  (di) =>
    async ({ name, uiOrigin }) => {
      const { frontendURL } = di.inject(ostrelPlatformConfigInjectionToken);
      // The copy is awaited first, so if it rejects, neither the message nor the telemetry claims
      // that the link was shared.
      await di.inject(copyToClipboardInjectionToken)(
        getPublicExtensionLink({ frontendUrl: frontendURL, name }),
      );
      di.inject(showMarketplaceInfoInjectable)(
        `A link to ${name} is in your clipboard.`,
        `public-extension-shared:${name}`,
      );
      di.inject(tellOfMarketplaceInjectable)("share", true, { extensionName: name, uiOrigin });
    },
);

export const checkForPublicExtensionUpdatesInjectable = provide(
  checkForPublicExtensionUpdatesInjectionToken,
  (di) => async (uiOrigin) => {
    di.inject(tellOfMarketplaceInjectable)("check-for-updates", true, { uiOrigin });
    di.inject(publicExtensionSearchInjectable).refresh();
    // Both checks run side by side, and only the result of `checkAll` is kept as the failure to
    // show. If either promise rejects, the rejection goes to the caller and no notification
    // appears.
    const [failure] = await Promise.all([
      di.inject(publicExtensionUpdatesInjectable).checkAll(),
      di.inject(extensionGovernanceInjectionToken).refresh(),
    ]);

    if (failure !== undefined) {
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(
        `Could not check for updates of extensions: ${failure}`,
        { id: "public-extension-updates-not-checked" },
      );
    }
  },
);

/**
 * The installer is looked up on each call, not when this function is provided.
 */
export const ostrelUpdateInjectable = provide(
  ostrelUpdateInjectionToken,
  (di) => () => di.inject(installUpdateInjectable)(),
);
