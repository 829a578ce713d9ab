/*
 * Declares the navigator items for the four levels of the Azure tree: the root folder,
 * organizations, subscriptions and resource groups. Each declaration ties an item kind to an
 * entity kind and says how to derive the item's ids from the entity. The exported names record
 * where the kinds can be imported from.
 */
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import {
  type AzureResourceGroupSpec,
  type AzureSubscriptionSpec,
  azureAksNavigatorItemKind,
  azureAksOrganizationKind,
  azureAksRootKind,
  azureOrganizationNavigatorItemKind,
  azureResourceGroupKind,
  azureResourceGroupNavigatorItemKind,
  azureSubscriptionKind,
  azureSubscriptionNavigatorItemKind,
} from "#clouds/azure/contracts.ts";

/**
 * Shared by the four declarations, so that their export entries name the same package.
 */
const packageName = "@k8sostrel/azure-aks-contracts";

export const azureAksNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: azureAksNavigatorItemKind,
  description: "The folder of the clusters that the user has in Azure.",
  exportedAs: { packageName, exportName: "azureAksNavigatorItemKind" },
  entityKinds: [azureAksRootKind],
  // The root folder needs no ids, as its kind alone identifies it.
  toIds: () => [],
});

export const azureOrganizationNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: azureOrganizationNavigatorItemKind,
  description: "An organization of Azure; its ids are the tenant's id.",
  exportedAs: { packageName, exportName: "azureOrganizationNavigatorItemKind" },
  entityKinds: [azureAksOrganizationKind],
  // Takes the id from the metadata, which for organizations is the tenant id. The return type
  // keeps it a tuple of one instead of an array of any length.
  toIds: ({ metadata }): [string] => [metadata.id],
});

export const azureSubscriptionNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: azureSubscriptionNavigatorItemKind,
  description: "A subscription of Azure; its ids are the subscription's id.",
  exportedAs: { packageName, exportName: "azureSubscriptionNavigatorItemKind" },
  entityKinds: [azureSubscriptionKind],
  // Read from the spec rather than from the metadata, so the id is the one Azure knows the
  // subscription by.
  toIds: ({ spec }): [string] => [(spec as AzureSubscriptionSpec).subscriptionId],
});

export const azureResourceGroupNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: azureResourceGroupNavigatorItemKind,
  description: "A resource group of Azure; its ids are those of its subscription and its name.",
  exportedAs: { packageName, exportName: "azureResourceGroupNavigatorItemKind" },
  entityKinds: [azureResourceGroupKind],
  // Two ids are needed, since Azure keeps resource group names unique just within a subscription.
  // The order matters to whoever reads them: group "web" in subscription "s1" gives "s1" and then
  // "web".
  toIds: ({ spec }): [string, string] => {
    const { subscriptionId, resourceGroupName } = spec as AzureResourceGroupSpec;

    return [subscriptionId, resourceGroupName];
  },
});
