import { computed } from "mobx";
import { azureAksCloud, getCloudAccountsInjectableBunch } from "#clouds/accounts/contracts.ts";
import { getAddingInNavigatorInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import {
  azureAksAddOrganizationPlaceholderKind,
  azureAksRootKind,
  nameOfAzureOrganization,
} from "#clouds/azure/contracts.ts";
import { organizationsPersistedInjectionToken } from "#clouds/azure/sign-in/contracts.ts";
import { openAddAzureOrganizationModalInjectable } from "./add-modal.tsx";
import { askToRemoveAzureOrganizationInjectable } from "./removing.ts";

export const azureCloudAccounts = getCloudAccountsInjectableBunch({
  cloud: azureAksCloud,
  accounts: {
    consumptions: [organizationsPersistedInjectionToken],
    instantiate: (di) => () => {
      const organizations = di.inject(organizationsPersistedInjectionToken)();

      return computed(() =>
        Array.from(organizations.reactive.current()?.values() ?? [], (organization) => ({
          id: organization.tenantId,
          name: nameOfAzureOrganization(organization),
        })),
      );
    },
  },
  add: {
    instantiate: (di) => () => {
      const openModal = di.inject(openAddAzureOrganizationModalInjectable)();

      return (uiOrigin) => void openModal(uiOrigin);
    },
  },
  remove: {
    instantiate: (di) => () => {
      const askToRemove = di.inject(askToRemoveAzureOrganizationInjectable)();

      return (account, uiOrigin) => void askToRemove(account, uiOrigin);
    },
  },
});

export const addingAzureOrganizations = getAddingInNavigatorInjectableBunch({
  cloud: azureAksCloud,
  rootKind: azureAksRootKind,
  placeholderKind: azureAksAddOrganizationPlaceholderKind,
  label: "Add organization",
});
