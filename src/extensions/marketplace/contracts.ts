import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { getDropDownMenuKind } from "#ui/components/drop-down-menu/contracts.ts";

// What views offer of the extensions in the npm registry, as long as there is a marketplace

/** Says which extension, and where in the user interface the user asked for it. */
export type PublicExtensionRequest = { readonly name: string; readonly uiOrigin: string };

export const publicExtensionsInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly Listing[]>
>({ id: "public-extensions", cardinality: "zero-or-one" })();

const getActionToken = (id: string) =>
  getInjectionToken2<() => (request: PublicExtensionRequest) => unknown>({
    id,
    cardinality: "zero-or-one",
  })();

export const openPublicExtensionDetailsInjectionToken = getActionToken(
  "open-public-extension-details",
);
export const installPublicExtensionInjectionToken = getActionToken("install-public-extension");
export const updatePublicExtensionInjectionToken = getActionToken("update-public-extension");
/** Clones its repository, for development. */
export const clonePublicExtensionInjectionToken = getActionToken("clone-public-extension");
/** Copies a link that opens it in the application. */
export const sharePublicExtensionInjectionToken = getActionToken("share-public-extension");

export const sharePublicExtensionTooltip =
  "Copy a link to give to someone you want to install this extension. It opens the extension in their Ostrel.";

export const openBrowsePublicExtensionsInjectionToken = getInjectionToken2<
  () => (uiOrigin: string) => unknown
>({ id: "open-browse-public-extensions", cardinality: "zero-or-one" })();

/** Ends once all have been checked. */
export const checkForPublicExtensionUpdatesInjectionToken = getInjectionToken2<
  () => (uiOrigin: string) => Promise<void>
>({ id: "check-for-public-extension-updates", cardinality: "zero-or-one" })();

export const publicExtensionMenuKind =
  getDropDownMenuKind<PublicExtensionRequest>()("public-extension-menu");

export const publicExtensionDownloadsGraphMenuKind = getDropDownMenuKind<PublicExtensionRequest>()(
  "public-extension-downloads-graph",
);
