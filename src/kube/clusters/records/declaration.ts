/*
 * Declares the kind of catalog entity that serves as the folder of a cluster source.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { clusterSourceKind } from "./contracts.ts";

export const clusterSourceEntityDeclarationInjectable = getInjectable({
  id: "cluster-source-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: clusterSourceKind,
    subKind: "folder" as const,
    // These entities are built from metadata alone, without a `spec`, so there is nothing that
    // could be refused.
    transformAndValidateSpec: () => result.ok(),
  }),
});
