/*
 * Registers two kinds of catalog entity under one shared token: the folder of local kubeconfig
 * contexts, and the leaf for a kubeconfig that can't be read. Each declaration gives its version,
 * kind and place in the tree, and a function that accepts the spec.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import { localKubeConfigsKind, unreadableKubeconfigKind } from "./contracts.ts";

export const localKubeconfigEntityDeclarationInjectable = getInjectable({
  id: "local-kubeconfigs-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: localKubeConfigsKind,
    subKind: "folder" as const,
    // Succeeds without a value, so whatever spec a folder is given is dropped.
    transformAndValidateSpec: () => result.ok(),
  }),
});

export const unreadableKubeconfigEntityDeclarationInjectable = getInjectable({
  id: "unreadable-kubeconfig-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: unreadableKubeconfigKind,
    subKind: "leaf" as const,
    // The spec passes through unchanged, so its shape rests on the code that creates the entity.
    transformAndValidateSpec: (spec: unknown) => result.ok(spec),
  }),
});
