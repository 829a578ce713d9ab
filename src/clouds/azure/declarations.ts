/*
 * Declares the five kinds of the AKS tree to the catalog, with schemas for the specs that
 * entities.ts writes. The schemas and the spec types in contracts.ts describe the same shapes
 * separately, so a changed field has to be changed in both.
 */
import { z } from "zod";
import { declareEntities } from "#catalog/entities/contracts.ts";
import {
  azureAksAddOrganizationPlaceholderKind,
  azureAksOrganizationKind,
  azureAksRootKind,
  azureResourceGroupKind,
  azureSubscriptionKind,
} from "./contracts.ts";

/**
 * For ids and names that are used as keys or in requests, where an empty text would identify
 * nothing.
 */
const text = z.string().min(1);

export const azureAksRootEntityDeclarationInjectable = declareEntities(
  "azure-aks-root-entity-declaration",
  {
    kind: azureAksRootKind,
    subKind: "folder",
    orderNumber: 100,
  },
);

/**
 * The kind decides which fields are needed: a sign-in must name its authentication record, while
 * client credentials carry nothing more.
 */
export const azureAksOrganizationEntityDeclarationInjectable = declareEntities(
  "azure-aks-organization-entity-declaration",
  {
    kind: azureAksOrganizationKind,
    subKind: "folder",
    schema: z.object({
      tenantId: text,
      displayName: z.string().optional(),
      auth: z.discriminatedUnion("kind", [
        z.object({ kind: z.literal("sso"), authRecordId: text }),
        z.object({ kind: z.literal("client-credentials") }),
      ]),
    }),
  },
);

export const azureSubscriptionEntityDeclarationInjectable = declareEntities(
  "azure-subscription-entity-declaration",
  {
    kind: azureSubscriptionKind,
    subKind: "folder",
    schema: z.object({
      subscriptionId: text,
      displayName: z.string().optional(),
      tenantId: z.string().optional(),
    }),
  },
);

/**
 * The subscription's name is optional because it only serves for display; the other three fields
 * locate the group.
 */
export const azureResourceGroupEntityDeclarationInjectable = declareEntities(
  "azure-resource-group-entity-declaration",
  {
    kind: azureResourceGroupKind,
    subKind: "folder",
    schema: z.object({
      resourceGroupName: text,
      subscriptionId: text,
      subscriptionName: z.string().optional(),
      tenantId: text,
    }),
  },
);

/**
 * A leaf, as it stands for organizations that don't exist and so has no children.
 */
export const azureAksAddOrganizationPlaceholderEntityDeclarationInjectable = declareEntities(
  "azure-aks-add-organization-placeholder-entity-declaration",
  {
    kind: azureAksAddOrganizationPlaceholderKind,
    subKind: "leaf",
  },
);
