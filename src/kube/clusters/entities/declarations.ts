/*
 * Declares the kinds of entities that make up the tree of clusters, each with its place as folder
 * or leaf and a check of its spec. Clusters and groups are folders, pages are leaves. The specs
 * are checked with zod schemas, and kinds whose specs look alike share one.
 */
import { z } from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import {
  type EntityDeclaration,
  entityApiVersion,
  entityDeclarationInjectionToken,
} from "#kube/entities/contracts.ts";
import {
  autoDiscoveredEntityKind,
  kubernetesClusterContextCustomResourceGroupKind,
  kubernetesClusterContextGroupKind,
  kubernetesClusterContextKind,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "./contracts.ts";

/**
 * Adds the API version that all these kinds share; the type leaves it out, so that no declaration
 * brings its own.
 */
const declare = (id: string, declaration: Omit<EntityDeclaration, "apiVersion">) =>
  getInjectable({
    id,
    injectionToken: entityDeclarationInjectionToken,
    instantiate: () => ({ apiVersion: entityApiVersion, ...declaration }),
  });

/**
 * Refuses a missing or empty text, but does not trim: a single space passes.
 */
const text = z.string().min(1);
/**
 * Any non-empty `groupId` passes, not just the standard ones, so contributed groups are valid too.
 */
const toGroupSpec = toValidatingTransformer(z.object({ groupId: text, clusterId: text }));
const toPageSpec = toValidatingTransformer(z.object({ path: text, clusterId: text }));

export const autoDiscoveredEntityDeclarationInjectable = declare(
  "auto-discovered-entity-declaration",
  {
    kind: autoDiscoveredEntityKind,
    subKind: "folder",
    // This folder carries no spec, so there is nothing to check and any input is accepted.
    transformAndValidateSpec: () => result.ok(),
  },
);

/**
 * The object is loose because sources add fields of their own, such as `origin`. A plain zod
 * object would drop them from its output. The added fields are not checked.
 */
export const clusterContextEntityDeclarationInjectable = declare(
  "kubernetes-cluster-context-entity-declaration",
  {
    kind: kubernetesClusterContextKind,
    subKind: "folder",
    transformAndValidateSpec: toValidatingTransformer(
      z.looseObject({ contextName: text, filePath: text }),
    ),
  },
);

export const clusterGroupEntityDeclarationInjectable = declare(
  "kubernetes-cluster-context-group-entity-descriptor",
  {
    kind: kubernetesClusterContextGroupKind,
    subKind: "folder",
    transformAndValidateSpec: toGroupSpec,
  },
);

export const customResourceGroupEntityDeclarationInjectable = declare(
  "kubernetes-cluster-context-custom-resource-group-entity-descriptor",
  {
    kind: kubernetesClusterContextCustomResourceGroupKind,
    subKind: "folder",
    transformAndValidateSpec: toGroupSpec,
  },
);

export const resourcePageEntityDeclarationInjectable = declare(
  "kubernetes-resource-kind-entity-declaration",
  {
    kind: kubernetesResourceDescriptorKind,
    subKind: "leaf",
    transformAndValidateSpec: toPageSpec,
  },
);

/**
 * Has the same spec as the standard page and differs only in its kind, which is what the guards in
 * the contracts go by.
 */
export const customResourcePageEntityDeclarationInjectable = declare(
  "kubernetes-generic-crd-resource-kind-entity-declaration",
  {
    kind: kubernetesGenericCrdResourceDescriptorKind,
    subKind: "leaf",
    transformAndValidateSpec: toPageSpec,
  },
);
