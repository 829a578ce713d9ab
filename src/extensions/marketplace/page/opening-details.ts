import { make } from "#core/container/injectable.ts";
import { getModalKind, getModalOpenerInjectable } from "#ui/components/modal-stack/contracts.ts";
import { packageInRegistryInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

export const publicExtensionDetailsModalKind = getModalKind<
  [extension: { readonly name: string }]
>()("public-extension-details");

export const openPublicExtensionDetailsModalInjectable = getModalOpenerInjectable(
  publicExtensionDetailsModalKind,
);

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
      di.inject(packageInRegistryInjectable, name).invalidate();

      return di.inject(openPublicExtensionDetailsModalInjectable)({ name });
    },
);
