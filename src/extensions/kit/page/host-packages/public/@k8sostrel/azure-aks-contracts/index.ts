export {
  azureAksNavigatorItemKind,
  azureOrganizationNavigatorItemKind,
  azureResourceGroupNavigatorItemKind,
  azureSubscriptionNavigatorItemKind,
} from "#clouds/azure/contracts.ts";
