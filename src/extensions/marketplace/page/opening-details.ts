/*
 * Opens the details modal of a marketplace extension, either for a caller that names the extension
 * or for an internal link of the app. Both ways meet in one function, which counts the opening,
 * marks the registry's facts of the package as outdated and then opens the modal with nothing but
 * the name. Links reach it through handlers that are added to the routers before the application
 * loads.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { ostrelProtocolRouterInjectionToken } from "#shell/url-router/contracts.ts";
import { publicExtensionDeepLinkPath } from "#spaces/share-links/contracts.ts";
import { getModalKind, getModalOpenerInjectable } from "#ui/components/modal-stack/contracts.ts";
import { packageInRegistryInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

export const publicExtensionDetailsModalKind = getModalKind<
  [extension: { readonly name: string }]
>()("public-extension-details");

export const openPublicExtensionDetailsModalInjectable = getModalOpenerInjectable(
  publicExtensionDetailsModalKind,
);

/**
 * The answer is whatever the modal's opener promises, so a caller can wait for it or drop it, as
 * the link handler does.
 */
export const openDetailsOfPublicExtensionInjectable = make(
  "open-details-of-public-extension",
  (di) =>
    ({
      name,
      uiOrigin,
    }: {
      readonly name: string;
      readonly uiOrigin: string;
    }): Promise<unknown> => {
      di.inject(tellOfMarketplaceInjectable)("open-details", true, {
        extensionName: name,
        uiOrigin,
      });
      // Facts are kept per name, so without this a second opening would show those of the first.
      // The outdated ones may stay visible until the new ones arrive, and a successful fetch also
      // feeds the known updates.
      di.inject(packageInRegistryInjectable, name).invalidate();

      return di.inject(openPublicExtensionDetailsModalInjectable)({ name });
    },
);

/** Links such as "ostrel://app/open/extension?name=pod-notes" show the details of an extension. */
export const openLinksToExtensionsInjectable = getInjectable({
  id: "open-links-to-extensions",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    run: () => {
      for (const router of di.injectMany(ostrelProtocolRouterInjectionToken)) {
        router.addInternalHandler(publicExtensionDeepLinkPath, ({ search: { name } }) => {
          // A link without a name opens nothing and counts nothing.
          if (name) {
            void di.inject(openDetailsOfPublicExtensionInjectable)({ name, uiOrigin: "link" });
          }
        });
      }
    },
  }),
});
