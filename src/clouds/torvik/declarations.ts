import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { torvikAddClusterPlaceholderKind, torvikRootKind } from "./contracts.ts";

export const torvikRootEntityDeclarationInjectable = getInjectable({
  id: "torvik-root-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: torvikRootKind,
    subKind: "folder" as const,
    orderNumber: 300,
    transformAndValidateSpec: () => result.ok(undefined),
  }),
});

export const torvikAddClusterPlaceholderEntityDeclarationInjectable = getInjectable({
  id: "torvik-add-cluster-placeholder-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: torvikAddClusterPlaceholderKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: result.ok,
  }),
});
