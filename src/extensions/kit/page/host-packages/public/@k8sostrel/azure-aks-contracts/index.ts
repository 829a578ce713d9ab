export {
  azureAksNavigatorItemKind,
  azureOrganizationNavigatorItemKind,
  azureResourceGroupNavigatorItemKind,
  azureSubscriptionNavigatorItemKind,
  organizationRowMenuKind,
} from "#clouds/azure/contracts.ts";
