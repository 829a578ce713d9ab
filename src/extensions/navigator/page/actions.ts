/*
 * Collects what the rows and cards of the navigator can do, so that components ask one object
 * instead of each feature. Every optional action is looked up by its token and is undefined when
 * no feature provides it, which components take as the sign to leave its button out. Opening a
 * link is the one action implemented here.
 */
import type { Alias } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { InstalledExtensionRecord } from "#extensions/installed/contracts.ts";
import {
  loadExtensionImageInjectionToken,
  loadPersonAvatarInjectionToken,
  ostrelUpdateInjectionToken,
} from "#extensions/installed/contracts.ts";
import {
  localExtensionCloningInjectionToken,
  openScaffoldExtensionDialogInjectionToken,
} from "#extensions/local/contracts.ts";
import {
  checkForPublicExtensionUpdatesInjectionToken,
  clonePublicExtensionInjectionToken,
  installPublicExtensionInjectionToken,
  openBrowsePublicExtensionsInjectionToken,
  openPublicExtensionDetailsInjectionToken,
  sharePublicExtensionInjectionToken,
  updatePublicExtensionInjectionToken,
} from "#extensions/marketplace/contracts.ts";

type Link = {
  /**
   * When undefined, the key is left out of the telemetry params altogether.
   */
  readonly extensionName?: string | undefined;
  readonly link: "repository" | "npm";
  readonly url: string;
  readonly uiOrigin: string;
};

/** The actions of rows and cards on extensions. What nobody provides is missing, and not offered. */
export const extensionsNavigatorActionsInjectable = make("extensions-navigator-actions", (di) => {
  // Looks among all providers and takes the first, so a missing one gives undefined instead of an
  // error.
  const maybe = <Instance>(token: Alias<() => Instance>): Instance | undefined =>
    di.injectMany(token)[0];

  // Plain fields are looked up once, when this object is made; getters look again at each access.
  return {
    // These come and go with the feature that makes extensions.
    get openScaffoldDialog() {
      return maybe(openScaffoldExtensionDialogInjectionToken);
    },
    openDetails: maybe(openPublicExtensionDetailsInjectionToken),
    openBrowse: maybe(openBrowsePublicExtensionsInjectionToken),
    install: maybe(installPublicExtensionInjectionToken),
    update: maybe(updatePublicExtensionInjectionToken),
    // Needs both the feature that clones and the marketplace's own action, and gives the latter.
    get clone() {
      return (
        maybe(localExtensionCloningInjectionToken) && maybe(clonePublicExtensionInjectionToken)
      );
    },
    share: maybe(sharePublicExtensionInjectionToken),
    checkForUpdates: maybe(checkForPublicExtensionUpdatesInjectionToken),
    ostrelUpdate: maybe(ostrelUpdateInjectionToken),
    loadImage: maybe(loadExtensionImageInjectionToken),
    loadAvatar: maybe(loadPersonAvatarInjectionToken),
    // Telemetry learns the kind of link but not its url. Opening is not waited for.
    openLink: ({ extensionName, link, url, uiOrigin }: Link): void => {
      di.inject(tellTelemetryInjectionToken)({
        name: "extensions-navigator",
        action: "open-link",
        userInteraction: true,
        params: { ...(extensionName !== undefined && { extensionName }), link, uiOrigin },
      });
      void di.inject(openLinkInBrowserInjectionToken)(url);
    },
  };
});

/** The props of all that stands on the card of an installed extension. */
export type CardProps = {
  readonly record: InstalledExtensionRecord;
  readonly uiOrigin: string;
  /**
   * Handlers that use it call it before they start their action, so the card does not stay open
   * over what follows.
   */
  readonly close: () => void;
};
