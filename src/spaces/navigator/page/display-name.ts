/*
 * Names a space for display by the displayName in its spec. Because of the ||, a missing spec, a
 * missing displayName and an empty one all lead to metadata.name.
 */
import { entityDisplayNameRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";
import { type OstrelSpaceSpec, ostrelSpaceKind } from "#spaces/catalog/contracts.ts";

export const spaceDisplayNameInjectable = getInjectable({
  id: "ostrel-space-display-name",
  injectionToken: entityDisplayNameRegistrationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceKind,
    getDisplayName: ({ metadata, spec }) =>
      (spec as OstrelSpaceSpec | undefined)?.displayName || metadata.name,
  }),
});
