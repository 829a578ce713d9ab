import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import {
  gkeAddProjectPlaceholderKind,
  gkeProjectKind,
  gkeProjectSpecSchema,
  gkeRootKind,
} from "./contracts.ts";

export const gkeRootEntityDeclarationInjectable = getInjectable({
  id: "gke-root-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: gkeRootKind,
    subKind: "folder" as const,
    orderNumber: 250,
    transformAndValidateSpec: result.ok,
  }),
});

export const gkeProjectEntityDeclarationInjectable = getInjectable({
  id: "gke-project-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: gkeProjectKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(gkeProjectSpecSchema),
  }),
});

export const gkeAddProjectPlaceholderEntityDeclarationInjectable = getInjectable({
  id: "gke-add-project-placeholder-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: gkeAddProjectPlaceholderKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: result.ok,
  }),
});
