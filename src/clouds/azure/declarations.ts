import { z } from "zod";
import { getInjectable } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { toValidatingTransformer } from "#core/utilities/values/validation.ts";
import { entityApiVersion, entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import {
  azureAksAddOrganizationPlaceholderKind,
  azureAksOrganizationKind,
  azureAksRootKind,
  azureResourceGroupKind,
  azureSubscriptionKind,
} from "./contracts.ts";

const text = z.string().min(1);

export const azureAksRootEntityDeclarationInjectable = getInjectable({
  id: "azure-aks-root-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureAksRootKind,
    subKind: "folder" as const,
    orderNumber: 100,
    transformAndValidateSpec: result.ok,
  }),
});

export const azureAksOrganizationEntityDeclarationInjectable = getInjectable({
  id: "azure-aks-organization-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureAksOrganizationKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        tenantId: text,
        displayName: z.string().optional(),
        auth: z.discriminatedUnion("kind", [
          z.object({ kind: z.literal("sso"), authRecordId: text }),
          z.object({ kind: z.literal("client-credentials") }),
        ]),
      }),
    ),
  }),
});

export const azureSubscriptionEntityDeclarationInjectable = getInjectable({
  id: "azure-subscription-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureSubscriptionKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({
        subscriptionId: text,
        displayName: z.string().optional(),
        tenantId: z.string().optional(),
      }),
    ),
  }),
});

export const azureResourceGroupEntityDeclarationInjectable = getInjectable({
  id: "azure-resource-group-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureResourceGroupKind,
    subKind: "folder" as const,
    transformAndValidateSpec: toValidatingTransformer(
      z.object({ resourceGroupName: text, subscriptionId: text, tenantId: text }),
    ),
  }),
});

export const azureAksAddOrganizationPlaceholderEntityDeclarationInjectable = getInjectable({
  id: "azure-aks-add-organization-placeholder-entity-declaration",
  injectionToken: entityDeclarationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureAksAddOrganizationPlaceholderKind,
    subKind: "leaf" as const,
    transformAndValidateSpec: result.ok,
  }),
});
