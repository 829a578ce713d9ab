/*
 * Declares the kind of the loading placeholder as a leaf that needs no spec. Without a declaration
 * the catalog would leave the placeholder out.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { entityApiVersion, entityDeclarationInjectionToken, loadingKind } from "./contracts.ts";

export const loadingEntityDeclarationInjectable = getInjectable({
  id: "loading-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: loadingKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: () => result.ok(),
  }),
});
